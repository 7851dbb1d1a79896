/*
 * Asks a person to settle the matches that name and number could not settle between them. Each
 * option sets a row of the file against the guest it may be, and the ticks are held as guest ids.
 * Import closes the dialog with the ticked matches, which is what the caller's promise resolves
 * with.
 */
import { useSignal } from '@preact/signals';
import { formatPhone } from '#contract/phone-number.ts';
import { paidOf, pledgeOf } from '#contract/solvane/guest.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { Button } from '#ui/actions/button.tsx';
import { CheckboxGroupField } from '#ui/form/choice-field.tsx';
import { CancelButton, Dialog } from '#ui/overlay/dialog.tsx';
import { type CloseDialog, openDialog } from '#ui/overlay/open-dialog.tsx';
import { Stack } from '#ui/screen/layout.tsx';
import { EVENT_WORDS } from '../words.ts';
import type { Match } from './listed-already.ts';

function SamePeople({ matches, close }: { matches: readonly Match[]; close: CloseDialog<Match[]> }) {
  // Holds guest ids, which tell the options apart because listedAlready gives a guest to one row
  // at most. Nobody is ticked at the start, so a match counts as the same person after a
  // deliberate tick.
  const chosen = useSignal<string[]>([]);
  // Import with no tick closes with an empty list, meaning that all are new guests. That differs
  // from cancelling, which gives no list at all.
  const footer = (
    <>
      <CancelButton />
      <Button variant="primary" onClick={() => close(matches.filter(({ guest }) => chosen.value.includes(guest.id)))}>
        {lang('Import', 'Ingiza')}
      </Button>
    </>
  );
  // The label is the row as the file has it, the line below is the guest as recorded, so that the
  // two can be compared.
  return (
    <Dialog title={lang('Are these the same people?', 'Je, ni watu wale wale?')} footer={footer}>
      <Stack>
        <p>
          {lang(
            'Tick each one who is the guest named below. That guest takes the name and number of your file. The others are added as new guests.',
            'Weka tiki kwa kila aliye mwalikwa aliyetajwa chini yake. Mwalikwa huyo atachukua jina na namba ya faili lako. Wengine wataongezwa kama waalikwa wapya.',
          )}
        </p>
        <CheckboxGroupField
          field={chosen}
          aria-label={EVENT_WORDS.guest()}
          layout="column"
          options={matches.map(({ row, guest }) => ({
            value: guest.id,
            label: dotted(row.fullName, row.phone),
            sub: dotted(
              `${lang('Listed', 'Yupo')}: ${guest.fullName}`,
              formatPhone(guest.phone),
              `${EVENT_WORDS.pledged()} ${formatMoney(pledgeOf(guest))}`,
              `${EVENT_WORDS.paid()} ${formatMoney(paidOf(guest))}`,
            ),
          }))}
        />
      </Stack>
    </Dialog>
  );
}

/** Resolves with those who are the guest they were matched with, or with nothing when cancelled. */
export const askWhoIsListed = (matches: readonly Match[]) =>
  openDialog<Match[]>((close) => <SamePeople matches={matches} close={close} />);
