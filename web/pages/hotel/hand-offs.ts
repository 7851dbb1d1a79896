import { lang } from '#core/language.ts';
import { failureText, type Result } from '#core/requests/request.ts';
import { toast } from '#ui/feedback/toast.tsx';
import { crmLogActivity } from './hotel-writes.ts';

const WARNING_MS = 12_000;

export function logActivity(guestId: string, type: string, note: string): void {
  void crmLogActivity({ guestId, type, note, source: 'hotel' });
}

/** The hotel's own step stands either way, so a failure says what was `done` and that the books have not confirmed it. */
export async function reportHandOff(handOff: Promise<Result>, done: string, posted?: string): Promise<void> {
  const result = await handOff;
  if (result.ok) {
    if (posted) toast(posted);
    return;
  }
  const warning = lang(
    `${done}, but posting to Accounting failed.`,
    `${done}, lakini imeshindwa kupeleka kwenye Uhasibu.`,
  );
  toast(`${warning} ${failureText(result, '')}`, 'warning', { duration: WARNING_MS });
}
