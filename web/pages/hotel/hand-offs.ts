/*
 * Reports on work the hotel passes to other parts of the system, guest activity and accounting.
 */
import { lang } from '#core/language.ts';
import { handOn } from '#core/requests/hand-on.ts';
import { failureText, isPassing } from '#core/requests/request.ts';
import { toast } from '#ui/feedback/toast.tsx';
import { crmLogActivity } from './hotel-writes.ts';

const WARNING_MS = 12_000;

/**
 * Nobody waits for the result, so callers carry on at once. Every entry is marked as coming from
 * the hotel.
 */
export function logActivity(guestId: string, type: string, note: string): void {
  void crmLogActivity({ guestId, type, note, source: 'hotel' });
}

/** The hotel's own step stands either way, so a failure says what was `done` and that the books have not confirmed it. */
export async function reportHandOff(
  handOff: Parameters<typeof handOn>[0],
  done: string,
  posted?: string,
): Promise<void> {
  // The result is checked by its ok flag. Success is silent unless `posted` was given.
  const result = await handOn(handOff);
  if (result.ok) {
    if (posted) toast(posted);
    return;
  }
  // A passing failure leaves the outcome open, hence the advice to look before posting again.
  const warning = isPassing(result)
    ? lang(
        `${done}, but it is not confirmed in Accounting. Look there first.`,
        `${done}, lakini haijathibitishwa kwenye Uhasibu. Angalia huko kwanza.`,
      )
    : lang(
        `${done}, but posting to Accounting failed. ${failureText(result, '')}`,
        `${done}, lakini imeshindwa kupeleka kwenye Uhasibu. ${failureText(result, '')}`,
      );
  toast(warning, 'warning', { duration: WARNING_MS });
}
