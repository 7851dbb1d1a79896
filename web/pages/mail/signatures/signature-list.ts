import { sameMailbox } from '#contract/mail/account.ts';
import type { Signature } from '#contract/mail/signature.ts';
import { mailCall } from '../session/mail-call.ts';
import { sessionSignal } from '../session/mail-session.ts';

export const signatures = sessionSignal<Signature[]>([]);
/** Until a read succeeds nothing is saved: the list would pass for empty, and a new signature would take the default. */
export const signaturesUnread = sessionSignal(true);

export async function loadSignatures(): Promise<boolean> {
  const result = await mailCall('GET /mail/signatures');
  if (result.ok) signatures.value = result.data.signatures ?? [];
  signaturesUnread.value = !result.ok;
  return result.ok;
}

export const mailboxSignature = (email: string) =>
  signatures.value.find(({ mailboxEmail }) => sameMailbox(mailboxEmail, email));

export function signatureForMailbox(email: string): Signature | undefined {
  const all = signatures.value;
  const general = all.find(({ isDefault }) => isDefault) ?? all.find(({ mailboxEmail }) => !mailboxEmail?.trim());
  return mailboxSignature(email) ?? general ?? (all.length === 1 ? all[0] : undefined);
}
