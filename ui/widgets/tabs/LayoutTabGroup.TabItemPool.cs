using System.Numerics;
using Engine;
using Engine.Ui;

namespace CustomUi;

public abstract partial class LayoutTabGroup
{
    public class TabItem
    {
        public UiTransform rect { get; set; } = null!;

        public CustomButton? button { get; set; }

        public CustomText? text { get; set; }
    }

    /// <summary>Keeps idle tabs hidden among the others; the one parked last is the first to come back.</summary>
    public class TabItemPool
    {
        private readonly Stack<TabItem> m_Items = new();
        private Transform? m_Parent;
        private Transform? m_Template;

        public void Init(Transform template, Transform content, int initSize)
        {
            m_Parent = content;
            m_Template = template;
            template.Owner.SetActive(false);
            for (int i = 0; i < initSize; i++)
            {
                m_Items.Push(CloneTabItem());
            }
        }

        public TabItem Get(string name)
        {
            // Somebody may have destroyed a tab, before it was parked or since.
            while (m_Items.TryPeek(out TabItem? idle) && idle.rect.IsDestroyed)
            {
                m_Items.Pop();
            }

            TabItem item = m_Items.Count > 0 ? m_Items.Pop() : CloneTabItem();
            item.rect.SetAsLastSibling();
            item.rect.Name = name;
            item.rect.Owner.SetActive(true);
            return item;
        }

        public void Release(TabItem? item)
        {
            if (item == null)
            {
                return;
            }

            item.rect.Owner.SetActive(false);
            item.rect.Name = "-";
            item.button?.OnClick.RemoveAllListeners();
            m_Items.Push(item);
        }

        /// <summary>The tabs stay in the scene and go with it.</summary>
        public void Dispose()
        {
            m_Items.Clear();
            m_Parent = null;
            m_Template = null;
        }

        private static TabItem CreateItem(Transform transform) => new()
        {
            rect = (UiTransform)transform,
            button = transform.GetComponent<CustomButton>(),
            text = transform.Find("TextName")?.GetComponent<CustomText>(),
        };

        private TabItem CloneTabItem()
        {
            Transform template = m_Template ?? throw new InvalidOperationException("The pool of tabs isn't set up, or is disposed.");
            Transform clone = template.Owner.Clone(m_Parent).Transform;
            clone.LocalScale = Vector3.One;
            clone.LocalRotation = Quaternion.Identity;
            clone.LocalPosition = Vector3.Zero;
            return CreateItem(clone);
        }
    }
}
