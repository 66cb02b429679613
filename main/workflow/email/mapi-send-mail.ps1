# Opens a draft in the mail program that Windows knows as its Simple MAPI client. Every state is told in a line
# of JSON. The draft comes as a file, so that nothing in it can become a part of a command.
param([Parameter(Mandatory = $true)][string]$DraftPath)

$ErrorActionPreference = 'Stop'
[Console]::OutputEncoding = New-Object System.Text.UTF8Encoding $false

function Write-Status([hashtable]$Status) {
  [Console]::Out.WriteLine((ConvertTo-Json -InputObject $Status -Compress))
  [Console]::Out.Flush()
}

# The person's own settings come before those of the computer.
function Get-RegistryText([string]$Path, [string]$Name) {
  foreach ($hive in 'CurrentUser', 'LocalMachine') {
    foreach ($view in 'Registry64', 'Registry32') {
      $root = [Microsoft.Win32.RegistryKey]::OpenBaseKey($hive, $view)
      try {
        $key = $root.OpenSubKey($Path)
        if ($null -eq $key) { continue }
        try { $value = [string]$key.GetValue($Name) } finally { $key.Dispose() }
        if ($value.Trim()) { return $value }
      }
      finally { $root.Dispose() }
    }
  }
  return ''
}

# The name of the program in a command line.
function Get-ProgramName([string]$CommandLine) {
  $line = [Environment]::ExpandEnvironmentVariables($CommandLine).Trim()
  if ($line -match '^"([^"]+)"') { $path = $Matches[1] }
  elseif ($line -match '^(.+?\.exe)(?=\s|$)') { $path = $Matches[1] }
  else { $path = ($line -split '\s+')[0] }
  return ($path -split '[\\/]')[-1]
}

function Test-IsX86Library([string]$Path) {
  try {
    $bytes = [System.IO.File]::ReadAllBytes([Environment]::ExpandEnvironmentVariables($Path))
    $header = [BitConverter]::ToInt32($bytes, 0x3C)
    return [BitConverter]::ToUInt16($bytes, $header + 4) -eq 0x14C
  }
  catch { return $false }
}

$interop = @'
using System;
using System.Collections.Generic;
using System.Runtime.InteropServices;
using System.Text;

public static class NorvantaMail
{
    [StructLayout(LayoutKind.Sequential, CharSet = CharSet.Unicode)]
    private struct Recipient
    {
        public uint Reserved;
        public uint Class;
        public string Name;
        public string Address;
        public uint EntryIdSize;
        public IntPtr EntryId;
    }

    [StructLayout(LayoutKind.Sequential, CharSet = CharSet.Unicode)]
    private struct Attachment
    {
        public uint Reserved;
        public uint Flags;
        public uint Position;
        public string Path;
        public string FileName;
        public IntPtr FileType;
    }

    [StructLayout(LayoutKind.Sequential, CharSet = CharSet.Unicode)]
    private struct Message
    {
        public uint Reserved;
        public string Subject;
        public string NoteText;
        public string MessageType;
        public string DateReceived;
        public string ConversationId;
        public uint Flags;
        public IntPtr Originator;
        public uint RecipientCount;
        public IntPtr Recipients;
        public uint FileCount;
        public IntPtr Files;
    }

    [DllImport("MAPI32.DLL", CharSet = CharSet.Unicode, ExactSpelling = true)]
    private static extern uint MAPISendMailW(
        IntPtr session, IntPtr parentWindow, ref Message message, uint flags, uint reserved);

    [DllImport("shlwapi.dll", CharSet = CharSet.Unicode, ExactSpelling = true)]
    private static extern int AssocQueryStringW(
        uint flags, uint what, string association, string extra, StringBuilder text, ref uint length);

    private const uint IsProtocol = 0x1000;
    private const uint Executable = 2;

    /// Which program opens links to mail addresses; empty when none is known.
    public static string MailtoProgram()
    {
        var text = new StringBuilder(1024);
        uint length = 1024;
        return AssocQueryStringW(IsProtocol, Executable, "mailto", null, text, ref length) == 0 ? text.ToString() : "";
    }

    private static IntPtr ToArray<T>(IList<T> items, ICollection<IntPtr> arrays) where T : struct
    {
        if (items.Count == 0) return IntPtr.Zero;
        int size = Marshal.SizeOf(typeof(T));
        IntPtr array = Marshal.AllocHGlobal(size * items.Count);
        arrays.Add(array);
        for (int index = 0; index < items.Count; index++)
            Marshal.StructureToPtr(items[index], IntPtr.Add(array, size * index), false);
        return array;
    }

    private static void AddRecipients(ICollection<Recipient> list, string[] addresses, uint kind)
    {
        foreach (string address in addresses)
            list.Add(new Recipient { Class = kind, Name = address, Address = "SMTP:" + address });
    }

    public static uint Open(
        string subject, string body, string[] to, string[] cc, string[] bcc, string[] paths, uint flags)
    {
        var recipients = new List<Recipient>();
        AddRecipients(recipients, to, 1);
        AddRecipients(recipients, cc, 2);
        AddRecipients(recipients, bcc, 3);
        var files = new List<Attachment>();
        foreach (string path in paths)
            files.Add(new Attachment
            {
                Position = 0xFFFFFFFF,
                Path = path,
                FileName = System.IO.Path.GetFileName(path)
            });
        // What the arrays hold is needed until the process ends: some programs read it after the call.
        var arrays = new List<IntPtr>();
        var message = new Message
        {
            Subject = subject,
            NoteText = body,
            RecipientCount = (uint)recipients.Count,
            Recipients = ToArray(recipients, arrays),
            FileCount = (uint)files.Count,
            Files = ToArray(files, arrays)
        };
        return MAPISendMailW(IntPtr.Zero, IntPtr.Zero, ref message, flags, 0);
    }
}
'@

try {
  $draft = ConvertFrom-Json -InputObject ([System.IO.File]::ReadAllText($DraftPath, [System.Text.Encoding]::UTF8))

  $client = Get-RegistryText 'Software\Clients\Mail' ''
  if (-not $client) {
    Write-Status @{ status = 'unavailable'; reason = 'No Simple MAPI mail client is registered.' }
    exit 0
  }

  Add-Type -TypeDefinition $interop

  # Simple MAPI opens the registered client, which may not be the program that the person has chosen.
  $chosen = Get-ProgramName ([NorvantaMail]::MailtoProgram())
  $registered = Get-ProgramName (Get-RegistryText "Software\Clients\Mail\$client\shell\open\command" '')
  if (-not $chosen -or $chosen -ne $registered) {
    Write-Status @{ status = 'unavailable'; reason = "The default mail app ($chosen) is not the MAPI client ($client)." }
    exit 0
  }

  $library = Get-RegistryText "Software\Clients\Mail\$client" 'DLLPathEx'
  if (-not $library) { $library = Get-RegistryText "Software\Clients\Mail\$client" 'DLLPath' }
  if ([Environment]::Is64BitProcess -and $library -and (Test-IsX86Library $library)) {
    Write-Status @{ status = 'needs-x86' }
    exit 0
  }

  $to = [string[]]@($draft.to | Where-Object { $_ })
  $cc = [string[]]@($draft.cc | Where-Object { $_ })
  $bcc = [string[]]@($draft.bcc | Where-Object { $_ })
  $files = [string[]]@($draft.attachments | Where-Object { $_ })
  Write-Status @{ status = 'sending' }

  # With the program's own sign-in. A window that doesn't hold the script up comes first; not every program has one.
  $code = [NorvantaMail]::Open($draft.subject, $draft.body, $to, $cc, $bcc, $files, (0x1 -bor 0xC))
  if ($code -gt 1) {
    $code = [NorvantaMail]::Open($draft.subject, $draft.body, $to, $cc, $bcc, $files, (0x1 -bor 0x8))
  }
  if ($code -le 1) { Write-Status @{ status = 'opened'; code = $code } }
  else { Write-Status @{ status = 'failed'; code = $code } }
}
catch {
  Write-Status @{ status = 'failed'; reason = $_.Exception.Message }
}
