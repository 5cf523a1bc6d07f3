using System.Numerics;
using Engine;
using Engine.Ui;

namespace CustomUi;

/// <summary>A row of cards to drag, which comes to rest with one in the middle. Only the cards near the view exist.</summary>
public class CenteredSnapScrollList : Component, IDragTarget
{
    [Stored]
    private UiTransform m_Viewport = null!;

    [Stored]
    private UiTransform m_ItemTemplate = null!;

    [Stored]
    private float m_ItemSpacing = 20;

    [Stored]
    private float m_PaddingLeft;

#pragma warning disable CS0169 // Scenes store it; nothing here depends on it.
    [Stored]
    private float m_PaddingRight;
#pragma warning restore CS0169

    [Stored]
    private float m_MinScale = 0.85f;

    [Stored]
    private float m_MaxScale = 1.2f;

    /// <summary>The distance from the middle at which cards are smallest; 0 for half the viewport's width.</summary>
    [Stored]
    private float m_HalfVisibleWidth;

    [Stored]
    private float m_SnapDuration = 0.3f;

    /// <summary>Told the current index whenever a snap has arrived, also where it began.</summary>
    public Action<int>? OnSelectionChanged;

    private readonly Dictionary<int, UiTransform> m_ActiveItems = [];
    private readonly Queue<UiTransform> m_Pool = new();
    private readonly List<int> m_ToRecycle = new(8);
    private Action<int, UiTransform>? m_OnBind;
    private int m_ItemCount;
    private int m_CurrentIndex;
    private Tween? m_SnapTween;
    private float m_ScrollOffset;
    private float m_DragStartOffset;
    private float m_DragStartPointerX;
    private float m_ItemPitch;
    private float m_RecycleThreshold;
    private float m_EffectiveHalfWidth;
    private float m_ScrollMin;
    private float m_ScrollMax;
    private PointerEvent? m_Drag;
    private int m_DataVersion;

    /// <summary>The item in the middle, or on its way there.</summary>
    public int CurrentIndex => m_CurrentIndex;

    public int ItemCount => m_ItemCount;

    /// <summary>Starts anew, without animation. The callback fills a card whenever an item comes into view.</summary>
    public void SetData(int count, Action<int, UiTransform>? onBind, int initialIndex = 0)
    {
        m_SnapTween?.Kill();
        m_DataVersion++;
        m_ItemCount = count;
        m_OnBind = onBind;
        if (!ReturnAllToPool())
        {
            return;
        }

        InitPool();
        float halfWidth = m_Viewport.Size.X * 0.5f;
        m_ScrollMin = ItemOffset(0) - halfWidth;
        m_ScrollMax = count >= 1 ? ItemOffset(count - 1) + halfWidth : halfWidth;
        SnapToIndex(initialIndex, animated: false);
    }

    /// <summary>Has an item's card filled again, if it is shown.</summary>
    public void RefreshCard(int index)
    {
        if (m_ActiveItems.TryGetValue(index, out UiTransform? card) && card.IsAlive())
        {
            Bind(index, card);
        }
    }

    public void SelectPrev()
    {
        if (m_CurrentIndex > 0)
        {
            ScrollToIndex(m_CurrentIndex - 1);
        }
    }

    public void SelectNext()
    {
        if (m_CurrentIndex < m_ItemCount - 1)
        {
            ScrollToIndex(m_CurrentIndex + 1);
        }
    }

    public void ScrollToIndex(int index) => SnapToIndex(index, animated: true);

    public void OnDragBegin(PointerEvent pointer)
    {
        // A second finger doesn't pull at what the first one holds.
        if (m_Drag == null && m_Viewport.TryFromScreen(pointer.Position, out Vector2 point))
        {
            m_Drag = pointer;
            m_SnapTween?.Kill();
            m_DragStartOffset = m_ScrollOffset;
            m_DragStartPointerX = point.X;
        }
    }

    public void OnDrag(PointerEvent pointer)
    {
        // In the viewport's units, so that the cards stay under the pointer however the canvas is scaled.
        if (m_Drag == pointer && m_Viewport.TryFromScreen(pointer.Position, out Vector2 point))
        {
            float offset = m_DragStartOffset - (point.X - m_DragStartPointerX);
            ScrollTo(Math.Max(m_ScrollMin, Math.Min(m_ScrollMax, offset)));
        }
    }

    public void OnDragEnd(PointerEvent pointer)
    {
        if (m_Drag == pointer)
        {
            m_Drag = null;
            SnapToNearest();
        }
    }

    protected override void OnCreate() => m_ItemTemplate.Owner.SetActive(false);

    // What is hidden doesn't hear of the release.
    protected override void OnDisable()
    {
        if (m_Drag != null)
        {
            OnDragEnd(m_Drag);
        }
    }

    protected override void OnDestroy()
    {
        m_SnapTween?.Kill();
        m_DataVersion++;
        m_ActiveItems.Clear();
        m_Pool.Clear();
    }

    private float ItemOffset(int index) => m_PaddingLeft + (m_ItemPitch * index);

    private void SnapToIndex(int index, bool animated)
    {
        m_CurrentIndex = Math.Clamp(index, 0, Math.Max(m_ItemCount - 1, 0));
        float target = ItemOffset(m_CurrentIndex);
        if (animated)
        {
            m_SnapTween?.Kill();
            m_SnapTween = Loop.Tweens.Float(m_ScrollOffset, target, m_SnapDuration, ScrollTo, Ease.OutCubic, target: this);
            m_SnapTween.Completed += TellSelection;
        }
        else
        {
            ScrollTo(target);
            TellSelection();
        }
    }

    private void SnapToNearest()
    {
        if (m_ItemCount >= 1 && m_ItemPitch > 0)
        {
            ScrollToIndex((int)MathF.Round((m_ScrollOffset - m_PaddingLeft) / m_ItemPitch, MidpointRounding.ToEven));
        }
    }

    private void TellSelection() => OnSelectionChanged?.Invoke(m_CurrentIndex);

    private void ScrollTo(float offset)
    {
        m_ScrollOffset = offset;
        UpdateViewport();
    }

    private void UpdateViewport()
    {
        if (m_ItemPitch <= 0 || m_OnBind == null)
        {
            return;
        }

        float middle = m_ScrollOffset - m_PaddingLeft;
        int first = Math.Max(0, (int)MathF.Floor((middle - m_RecycleThreshold) / m_ItemPitch));
        int last = Math.Min(m_ItemCount - 1, (int)MathF.Ceiling((middle + m_RecycleThreshold) / m_ItemPitch));
        if (!RecycleOutside(first, last))
        {
            return;
        }

        for (int index = first; index <= last; index++)
        {
            if (!m_ActiveItems.ContainsKey(index) && !TryShow(index))
            {
                return;
            }
        }

        foreach ((int index, UiTransform card) in m_ActiveItems)
        {
            card.AnchoredPosition = new Vector2(ItemOffset(index) - m_ScrollOffset, 0);
        }

        UpdateItemScales();
    }

    private void UpdateItemScales()
    {
        foreach ((int index, UiTransform card) in m_ActiveItems)
        {
            float distance = Math.Abs(ItemOffset(index) - m_ScrollOffset);
            float away = distance < m_EffectiveHalfWidth ? distance / m_EffectiveHalfWidth : 1;
            float scale = m_MaxScale + ((m_MinScale - m_MaxScale) * away);
            card.LocalScale = new Vector3(scale, scale, 1);
        }
    }

    /// <summary>False when the card or the callback has set other data, as one does that fetches more at the end of the row.</summary>
    private bool TryShow(int index)
    {
        int version = m_DataVersion;
        UiTransform card = TakeFromPool();
        card.Owner.SetActive(true);
        if (version == m_DataVersion)
        {
            Bind(index, card);
        }

        if (version != m_DataVersion)
        {
            Park(card);
            return false;
        }

        m_ActiveItems[index] = card;
        return true;
    }

    private void Bind(int index, UiTransform card)
    {
        try
        {
            m_OnBind?.Invoke(index, card);
        }
        catch (Exception e)
        {
            // The card still takes its place, and so do those after it.
            EngineConsole.Exception(e);
        }
    }

    private void InitPool()
    {
        Loop.Ui.UpdateLayout();
        float viewWidth = m_Viewport.Size.X, cardWidth = m_ItemTemplate.Size.X;
        m_ItemPitch = cardWidth + m_ItemSpacing;
        m_RecycleThreshold = (viewWidth * 0.5f) + cardWidth;
        m_EffectiveHalfWidth = m_HalfVisibleWidth > 0 ? m_HalfVisibleWidth : viewWidth * 0.5f;
        int needed = (int)MathF.Ceiling(viewWidth / Math.Max(m_ItemPitch, 1)) + 2;
        GrowPool(needed - m_Pool.Count);
    }

    private void GrowPool(int count)
    {
        for (int i = 0; i < count; i++)
        {
            var card = (UiTransform)m_ItemTemplate.Owner.Clone(m_Viewport).Transform;
            card.AnchorMin = card.AnchorMax = card.Pivot = new Vector2(0.5f);
            Park(card);
        }
    }

    private UiTransform TakeFromPool()
    {
        // The game may have destroyed a card, shown or pooled.
        while (m_Pool.TryDequeue(out UiTransform? card))
        {
            if (card.IsAlive())
            {
                return card;
            }
        }

        GrowPool(2);
        return m_Pool.Dequeue();
    }

    private bool ReturnAllToPool() => RecycleOutside(0, -1);

    /// <summary>False when a card's disable step has called <see cref="SetData"/>, which has then rebuilt the row.</summary>
    private bool RecycleOutside(int first, int last)
    {
        int version = m_DataVersion;
        m_ToRecycle.Clear();
        foreach ((int index, UiTransform card) in m_ActiveItems)
        {
            if (index < first || index > last || card.IsDestroyed)
            {
                m_ToRecycle.Add(index);
            }
        }

        foreach (int index in m_ToRecycle)
        {
            m_ActiveItems.Remove(index, out UiTransform? card);
            Park(card!);
            if (version != m_DataVersion)
            {
                return false;
            }
        }

        return true;
    }

    private void Park(UiTransform card)
    {
        card.Owner.SetActive(false);
        m_Pool.Enqueue(card);
    }
}
