// The apps keep a copy of the token, since their web storage may be empty at a start.
import { askShell, desktopShell, mailPlugin } from './mail-shell.ts';

/** An empty token removes the copy. */
export async function persistSession(token: string): Promise<void> {
  await askShell(() => mailPlugin().setSession?.({ token }) ?? desktopShell().setSession?.(token));
}

export async function restoreSession(): Promise<string> {
  const kept = await askShell(() => mailPlugin().getSession?.() ?? desktopShell().getSession?.());
  return (typeof kept === 'string' ? kept : kept?.token)?.trim() ?? '';
}
