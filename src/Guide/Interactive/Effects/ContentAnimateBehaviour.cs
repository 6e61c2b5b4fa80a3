/*
 * Turns a name into a call on an animator: played as a state, set as a Bool or fired as a trigger,
 * as animationParameterType decides. The play operations all end in the two-argument
 * PlayAnimation; entering, a plain name and an index pass animationEnterBool, leaving passes its
 * opposite. FindAnimator comes before each access, so a missing animator costs a warning and no
 * exception.
 */
namespace Lumavo.AR.ObjectPrefabHelpers.InteractivePrefabs;

/// <summary>What a name stands for in an animation controller.</summary>
public enum AnimationParameterType { ClipName = 0, Bool = 1, Trigger = 2 }

/// <summary>Plays the states of an animation controller, or sets the parameters by which it finds its way.</summary>
[Content("ContentAnimateBehaviour")]
public sealed class ContentAnimateBehaviour : Component
{
    [Setting] public Animator? animator;
    [Setting] public AnimationParameterType animationParameterType;
    [Setting] public string animationEnterName = "", animationExitName = "";

    /// <summary>Entering sets this value, leaving the other one.</summary>
    [Setting] public bool animationEnterBool;

    [Setting] public string[] animationNameList = [];

    public void PlayAnimation(string animationClip, bool animationBool)
    {
        if (FindAnimator() is not { } found) return;
        if (animationParameterType == AnimationParameterType.ClipName) found.Play(animationClip);
        else if (animationParameterType == AnimationParameterType.Bool) found.Set(animationClip, animationBool);
        else found.Trigger(animationClip);
    }

    [Operation]
    public void PlayAnimation(string animationName) => PlayAnimation(animationName, animationEnterBool);

    [Operation]
    public void PlayAnimation(int index)
    {
        // An index outside the list is passed over without a warning: with three names, 0 to 2
        // play, while 3 and -1 do nothing.
        if (index >= 0 && index < animationNameList.Length) PlayAnimation(animationNameList[index], animationEnterBool);
    }

    [Operation]
    public void PlayEnterAnimation() => PlayAnimation(animationEnterName, animationEnterBool);

    /// <summary>
    /// For the Bool kind, both names must be the same if entering and leaving are to switch one
    /// parameter on and off.
    /// </summary>
    [Operation]
    public void PlayExitAnimation() => PlayAnimation(animationExitName, !animationEnterBool);

    [Operation]
    public void StopAnimation() => FindAnimator()?.Stop();

    [Operation]
    public void SetAnimationSpeed(float speed)
    {
        if (FindAnimator() is { } found) found.Speed = speed;
    }

    private Animator? FindAnimator()
    {
        if (animator.Exists()) return animator;
        Log.Warning($"\"{Node.Name}\" has nothing to animate.");
        return null;
    }
}
