import { signal } from '@preact/signals';
import type { EmailVerdict } from '#contract/auth/registration.ts';
import { lang } from '#core/language.ts';
import { serverData } from '#core/requests/server-data.ts';

const CHECK_TIMEOUT_MS = 10_000;

interface EmailCheck {
  address: string;
  outcome: Promise<EmailVerdict>;
  /** Absent while the server is being asked. */
  verdict?: EmailVerdict;
}

/** The latest address put to the server. */
export const emailChecked = signal<EmailCheck | null>(null);

/** Of sign-ups without a reply: such an address may be taken by this very person. */
export const unanswered = new Set<string>();

/** A check that cannot be made is a pass: it must never be what blocks a sign-up. */
async function verifyEmail(email: string): Promise<EmailVerdict> {
  if (unanswered.has(email)) return { ok: true };
  const options = { query: { email }, signal: AbortSignal.timeout(CHECK_TIMEOUT_MS) };
  const result = await serverData.call('GET /auth/validate-email', options);
  return result.ok ? { ...result.data, ok: result.data.ok !== false } : { ok: true };
}

/** Asks once for each address, though both leaving the field and pressing the button want to know. */
export async function checkEmail(address: string): Promise<boolean> {
  const earlier = emailChecked.value;
  const check = earlier?.address === address ? earlier : { address, outcome: verifyEmail(address) };
  emailChecked.value = check;
  const verdict = await check.outcome;
  if (emailChecked.value?.address === address) emailChecked.value = { ...check, verdict };
  return verdict.ok;
}

export function refusalText({ reason }: EmailVerdict): string {
  if (reason === 'taken')
    return lang('This email already has a Vexla account.', 'Barua pepe hii tayari ina akaunti ya Vexla.');
  return lang(
    'This email address does not exist or cannot receive mail. Please use a real, working address.',
    'Barua pepe hii haipo au haiwezi kupokea ujumbe. Tafadhali tumia barua pepe halisi inayofanya kazi.',
  );
}
