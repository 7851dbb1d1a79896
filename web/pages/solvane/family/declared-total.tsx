import { declaredTotal } from '#contract/solvane/family-pot.ts';
import { isFamily } from '#contract/solvane/guest.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { Notice } from '#ui/feedback/notice.tsx';
import type { InEvent } from '../frame/event-view.tsx';

/** Says why a family member's payment leaves the family's total as it is. Without a guest it speaks to all of them. */
export function DeclaredTotalNotice({ workspace, guestId }: InEvent & { guestId?: string }) {
  const { event, guests, guestsById } = workspace;
  const declared = declaredTotal(event.settings, guests);
  const guest = guestsById.get(guestId ?? '');
  if (!declared || (guestId !== undefined && !(guest && isFamily(guest)))) return null;
  const total = formatMoney(declared);
  return (
    <div class="is-wide">
      <Notice>
        {lang(
          `The family's total was entered as ${total}. A member's own payment does not change it: enter new money under "Family payment" too.`,
          `Jumla ya familia iliandikwa kuwa ${total}. Malipo ya mwanafamilia mmoja hayaibadilishi: fedha mpya iandike pia kwenye "Malipo ya familia".`,
        )}
      </Notice>
    </div>
  );
}
