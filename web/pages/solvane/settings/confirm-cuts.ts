/*
 * Asks before new card amounts are saved, when they would shrink cards that guests already hold.
 * It compares the old and new amounts, works out each sent card again under the new ones, and
 * resolves to true when the save may go on.
 */
import { cardCutsFromSettings, contributionCardType } from '#contract/solvane/card-rule.ts';
import type { EventSettings } from '#contract/solvane/event.ts';
import { counted } from '#contract/wording.ts';
import { lang } from '#core/language.ts';
import { vxConfirm } from '#ui/overlay/questions.tsx';
import { eventData, type Workspace } from '../event-data.ts';

const PERSONS = { double: 2, single: 1, '': 0 };

/** Cards that guests already hold follow the amounts too, so a raised one would surprise them at the gate. */
export async function confirmCuts({ event, params, guestsById }: Workspace, next: EventSettings): Promise<boolean> {
  const [before, after] = [cardCutsFromSettings(event.settings), cardCutsFromSettings(next)];
  // Other settings in the same form can change without a question or a request for the cards.
  if (before.singleFromTzs === after.singleFromTzs && before.doubleFromTzs === after.doubleFromTzs) return true;
  const read = await eventData.call('GET /solvane/events/:eventId/cards', { params });
  const reduced = (read.ok ? read.data.cards : []).flatMap(({ guestId, sentAt, typeChoice = 'auto', persons }) => {
    // Counts only cards that were sent and whose type follows the amounts; one chosen by hand
    // stays as it is. A card for 2 persons whose guest now earns a single gives 1, which is below
    // 2, so it is kept as [1]. A guest who now earns none gives 0, and is also counted among the
    // cards that admit nobody.
    const guest = guestsById.get(guestId);
    if (!guest || !sentAt || typeChoice !== 'auto') return [];
    const admitted = PERSONS[contributionCardType(guest, after)];
    return admitted < persons ? [admitted] : [];
  });
  if (reduced.length === 0) return true;
  const nobody = reduced.filter((admitted) => admitted === 0).length;
  return vxConfirm(
    lang(
      `${counted(reduced.length, 'card')} that guests already hold will admit fewer people, and ${nobody} of them nobody. Save these amounts?`,
      `Kadi ${reduced.length} ambazo waalikwa tayari wanazo zitaruhusu watu wachache zaidi, na ${nobody} kati yake hazitaruhusu mtu yeyote. Hifadhi viwango hivi?`,
    ),
    { danger: true },
  );
}
