Console.WriteLine("Lumavo");
