namespace Lumavo.General;

/// <summary>Something that shows itself during a stretch of the scene's audio guide; times in seconds.</summary>
public interface IKeyframeEvent
{
    float EnterTime { get; set; }
    float ExitTime { get; set; }
    bool IsKeyframeActive { get; set; }

    void OnKeyframeEnter(float currentTime);
    void OnKeyframeExit(float currentTime);
}
