/*
 * Checks the JSON form in which undo steps travel inside a tour command. One test writes real
 * steps, compares part of the text and reads it back. The other feeds malformed or unsupported
 * steps through Arrive and expects null in place of the step, while the command around it is still
 * read.
 */
namespace Lumavo.Tests.Authoring;

/// <summary>Steps as other devices get them.</summary>
public sealed class StepTextTests : HostTest
{
    /// <summary>
    /// Puts the raw JSON of one step into a command with number 23 and returns what the reader
    /// makes of the step. The null-forgiving operator means that a command which itself reads as
    /// null fails the test with an exception.
    /// </summary>
    private static UndoAction? Arrive(string action) =>
        Json.Read<TourCommandData>($$$"""{"command": 23, "param": {"undoActionParam": {{{action}}} }}""")!.param.undoActionParam;

    [Fact]
    public void A_step_arrives_as_it_was_sent()
    {
        // The second record sets posX alone, so the text below also shows the defaults of a
        // record: an empty name and objectType 1.
        var moved = new ObjectTranslateAction(
            new() { gameObjectName = "a/b+c==", objectType = SceneObjectType.Scene, posX = 1.5f, rotY = 90, scale = 1 }, new() { posX = 1 });
        string text = Json.Write(new TourCommandData { command = TourCommandType.syncDoCommand, param = new(undoActionParam: moved) });
        // The comparison is by substring, so it fixes the names, the order of the fields and
        // floats written as 1.0, but nothing after the first fields of previousValues.
        Assert.Contains("""
            "undoActionParam":{"actionType":5,"actionValues":{"gameObjectName":"a/b+c==","objectType":0,"posX":1.5,"posY":0.0,"posZ":0.0,"rotX":0.0,"rotY":90.0,"rotZ":0.0,"scale":1.0},"previousValues":{"gameObjectName":"","objectType":1,
            """.Trim(), text);
        var arrived = Assert.IsType<ObjectTranslateAction>(Json.Read<TourCommandData>(text)!.param.undoActionParam);
        Assert.Equal((moved.actionValues.ToString(), "a/b+c==", 1f), (arrived.actionValues.ToString(), arrived.actionValues.gameObjectName, arrived.previousValues.posX));

        // A created object has no state before it, so null has to survive as its previousValues.
        var made = new ObjectCreateAction(new SceneObjectRecord { objectID = "ship", imagePath = "pictures/ship", scale = 2 });
        text = Json.Write(new TourCommandData { param = new(undoActionParam: made) });
        Assert.Contains("\"previousValues\":null", text);
        var record = Assert.IsType<ObjectCreateAction>(Json.Read<TourCommandData>(text)!.param.undoActionParam).actionValues;
        Assert.Equal(("ship", "pictures/ship", 2), (record.objectID, record.imagePath, record.scale));
    }

    /// <summary>
    /// Among the cases are a type given as text, numbers beyond 32 and 64 bits, known types without
    /// usable values, and 1e99, which exceeds the float maximum of about 3.4e38.
    /// </summary>
    [Theory]
    [InlineData("null")]
    [InlineData("{}")]
    [InlineData("""{"actionType": 2}""")]
    [InlineData("""{"actionType": "5"}""")]
    [InlineData("""{"actionType": 99999999999}""")]
    [InlineData("""{"actionType": 99999999999999999999999}""")]
    [InlineData("""{"actionType": 3}""")]
    [InlineData("""{"actionType": 1, "actionValues": {"shaderProperty": "_Color", "value1": 1}, "previousValues": {"shaderProperty": "_Color"}}""")]
    [InlineData("""{"actionType": 5, "actionValues": {"posX": "NaN", "objectType": 7}}""")]
    [InlineData("""{"actionType": 5, "actionValues": {"gameObjectName": "ship", "posX": 1e99}}""")]
    public void What_can_t_be_followed_is_dropped(string action) => Assert.Null(Arrive(action));
}
