using System.Numerics;

namespace Engine.Tests.Loop;

public sealed class LoopTests : IDisposable
{
    private readonly GameLoop m_Loop = new();

    public void Dispose() => m_Loop.Dispose();

    [Fact]
    public void Awaited_work_resumes_on_the_loop_once_a_frame()
    {
        int thread = Environment.CurrentManagedThreadId;
        var seen = new List<string>();
        int asked = 0;

        async Task Work()
        {
            await m_Loop.NextFrame();
            seen.Add($"frame {m_Loop.Time.FrameCount}");
            await m_Loop.Until(() => ++asked == 3);
            seen.Add($"frame {m_Loop.Time.FrameCount}");
            await Task.Run(() => Assert.NotEqual(thread, Environment.CurrentManagedThreadId));
            seen.Add(Environment.CurrentManagedThreadId == thread ? "home" : "lost");
        }

        Task work = Work();
        m_Loop.RunUntil(() => work.IsCompleted);
        Assert.Equal(["frame 1", "frame 3", "home"], seen);
    }

    [Fact]
    public void A_routine_ends_with_its_object_and_a_fault_is_logged()
    {
        var log = new List<string>();
        void Listen(ConsoleMessage m) => log.Add(m.Text);
        EngineConsole.Written += Listen;
        var component = (Scene.Recorder)new SceneObject("A", typeof(Scene.Recorder)).Components[1];
        bool cleaned = false;
        component.StartRoutine(async stop =>
        {
            try
            {
                await m_Loop.Until(() => false, stop);
            }
            finally
            {
                cleaned = true;
            }
        });
        component.StartRoutine(async _ =>
        {
            await m_Loop.NextFrame();
            throw new InvalidOperationException("broken");
        });
        m_Loop.RunFrame(0.1f);
        component.Owner.SetActive(false);
        m_Loop.RunFrame(0.1f);
        EngineConsole.Written -= Listen;

        Assert.True(cleaned);
        Assert.Equal(["InvalidOperationException: broken"], log);
    }

    [Fact]
    public void A_tween_moves_completes_and_can_be_killed_with_or_without_its_end()
    {
        Transform target = new SceneObject("A").Transform;
        m_Loop.Tweens.Scale(target, new Vector3(2), 1, Ease.Linear);
        m_Loop.RunFrame(0.5f);
        Assert.Equal(new Vector3(1.5f), target.LocalScale);

        Tween second = m_Loop.Tweens.Scale(target, new Vector3(3), 1, Ease.OutBack);
        m_Loop.RunFrame(0.6f);
        Assert.True(target.LocalScale.X > 3);
        second.Kill();
        Assert.NotEqual(3, target.LocalScale.X);
        Tween third = m_Loop.Tweens.Scale(target, new Vector3(4), 1, Ease.OutBack);
        third.Kill(complete: true);
        Assert.Equal(new Vector3(4), target.LocalScale);
        Assert.False(third.IsActive);
    }
}
