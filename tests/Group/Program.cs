/*
 * Plays a group visit with one guide and several guests: headless it runs the walk and returns 0
 * or 1 by its result, otherwise it shows a guide to a person and stays until that guide has
 * nothing more to say.
 */
using Lumavo.Group;

if (GroupOptions.Read(args) is not { } options)
{
    Console.WriteLine(GroupOptions.Help);
    return args is ["--help" or "-h"] ? 0 : 1;
}
string data = options.IsHeadless ? Directory.CreateTempSubdirectory("lumavo-group-").FullName : Path.Combine(Desk.Root, "data", "group");
try
{
    using var desk = new Desk(options, data);
    if (options.IsHeadless) return new Walk(desk, options).Go() ? 0 : 1;
    var guide = desk.Show();
    Console.WriteLine($"In the window \"Guide\", tap \"How many guests?\" and set {options.Guests}. The guests then follow wherever you open the camera.");
    while (guide.Hear() is not null) { }
    return 0;
}
catch (InvalidOperationException problem)
{
    Console.WriteLine(problem.Message);
    return 1;
}
finally
{
    // The desk is disposed at the end of the try block, so the folder goes only after its user has
    // ended.
    if (options.IsHeadless) Directory.Delete(data, recursive: true);
}
