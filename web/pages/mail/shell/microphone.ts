import { askShell, mailPlugin } from './mail-shell.ts';

/** Anything but `denied` leaves the question to the web view. */
export async function requestMicrophone(): Promise<string> {
  if (!mailPlugin().requestMicrophone) return 'unsupported';
  return (await askShell(() => mailPlugin().requestMicrophone?.()))?.state ?? 'denied';
}

/** Opens the system's page for the app, where a refused permission can be granted. Answers whether it opened. */
export async function openAppSettings(): Promise<boolean> {
  return (
    (await askShell(() =>
      mailPlugin()
        .openAppSettings?.()
        .then(() => true),
    )) ?? false
  );
}
