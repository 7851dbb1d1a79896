/*
 * Records money from the family by declaring a new total for the pot, not by storing a separate
 * payment. The form has three modes, and `declaredTotal` turns the mode and the amount into that
 * total. Because a saved total replaces the previous one, the submit step compares the pot at save
 * time with the totals the form knows, and asks before a top-up that might count twice.
 * `storedPot` and `tried` live as long as one form, while `unanswered` outlives it to cover a
 * reply that was lost.
 */
import { createRef } from 'preact';
import type { FamilyPot } from '#contract/solvane/family-pot.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { toast } from '#ui/feedback/toast.tsx';
import { RadioField } from '#ui/form/choice-field.tsx';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { MoneyField } from '#ui/form/number-field.tsx';
import { potOf, saveSettings, withWorkspace } from '../event-data.ts';
import { AmountChips } from '../payments/amount-chips.tsx';
import { amountChips, nearestThousand } from '../payments/payment-rules.ts';
import { EVENT_WORDS } from '../words.ts';

type Mode = 'full' | 'partial' | 'specific';

function modesOf({ pledgeTzs, collectedTzs, remainingTzs }: FamilyPot) {
  const balanceChips = amountChips(remainingTzs, lang('Full balance', 'Salio lote'));
  // `full` offers the balance, or the whole pledge once nothing remains. `partial` offers about
  // half the balance: 44,000 left gives 22,000. Where the rounded half is 0 it falls back to the
  // whole balance, and it can't exceed that balance. A 0 in `partial` or `specific` becomes null,
  // which leaves the box empty.
  return {
    full: {
      name: lang('Fully paid', 'Wamelipa yote'),
      label: lang('Amount (full balance) (TZS)', 'Kiasi (salio lote) (TZS)'),
      hint: lang(
        'Fully paid — amount is the remaining family pledge balance.',
        'Wamelipa yote — kiasi ni salio linalobaki la ahadi ya familia.',
      ),
      offered: remainingTzs || pledgeTzs,
      chips: balanceChips.slice(-1),
    },
    partial: {
      name: lang('Partial', 'Sehemu'),
      label: lang('Amount paying now (TZS)', 'Kiasi kinacholipwa sasa (TZS)'),
      hint: lang(
        'Partial — enter the amount adding now (on top of what is already paid).',
        'Wamelipa sehemu — andika kiasi kinachoongezwa sasa (kinaongezeka juu ya kilicholipwa).',
      ),
      offered: Math.min(nearestThousand(remainingTzs / 2) || remainingTzs, remainingTzs) || null,
      chips: balanceChips,
    },
    specific: {
      name: lang('Specific total', 'Kiasi maalum'),
      label: lang('Total paid so far (TZS)', 'Jumla waliyolipa hadi sasa (TZS)'),
      hint: lang(
        'Set a specific amount of the pledge — absolute total paid (not a top-up). E.g. pledge 5M, paid 2M → enter 2000000.',
        'Weka kiasi maalum kutoka ahadi — jumla kamili waliyolipa (si nyongeza). Mfano: ahadi 5M, wamelipa 2M → andika 2000000.',
      ),
      offered: collectedTzs || null,
      chips: amountChips(pledgeTzs, lang('Full pledge', 'Ahadi yote')),
    },
  };
}

/** The total to declare. Paying a finished pot "in full" again adds nothing. */
function declaredTotal(shown: FamilyPot, stored: FamilyPot, mode: Mode, amount: number): number {
  // A top-up goes onto the stored pot, not the one on screen: with 200,000 shown, 300,000 stored
  // and 50,000 entered, the total is 350,000.
  if (mode === 'partial') return stored.collectedTzs + amount;
  // With no balance left, the box of the `full` mode can be edited, and what it holds is declared
  // as the whole total, just as for `specific`.
  if (mode === 'specific' || shown.remainingTzs === 0) return amount;
  // The typed amount plays no part here. The larger figure wins, so that paying in full can't
  // lower a total that has passed the pledge meanwhile: a pledge of 500,000 with 600,000 stored
  // stays at 600,000.
  return Math.max(shown.pledgeTzs, stored.collectedTzs);
}

/** Somebody else has recorded money since, or this payment did arrive from an earlier form whose reply was lost. */
function askWhetherCounted({ collectedTzs }: FamilyPot): string {
  const total = formatMoney(collectedTzs);
  return lang(
    `The family's total is ${total} by now. If this payment is in it, close this form. If not, save again.`,
    `Jumla ya familia sasa ni ${total}. Kama malipo haya yamo, funga fomu hii. Kama hayamo, hifadhi tena.`,
  );
}

/** The total of a payment that got no reply: where the pot holds it by now, a new form must not add that payment again. */
let unanswered: number | undefined;

export const showFamilyPayment = withWorkspace((workspace) => {
  const { pot } = workspace;
  if (!pot) return toast(lang('Set the family pledge first', 'Weka kwanza ahadi ya familia'), 'info');
  const modes = modesOf(pot);
  // `undefined` marks a pot that already holds the unanswered total, which forces the check on the
  // first submit although the pot has not changed since the form opened.
  let storedPot = pot.collectedTzs === unanswered ? undefined : pot;
  /** After a lost reply the pot may hold one of these totals already, and the payment must not be added twice. */
  const tried = new Set<number>();
  const amountBox = createRef<HTMLInputElement>();
  return openFormDialog<{ mode: Mode; amount: number | null }, unknown>({
    title: lang('Family payment', 'Malipo ya familia'),
    columns: 1,
    initial: { mode: 'full', amount: modes.full.offered },
    // Both null and 0 count as missing, so a total can't be set back to 0 from this form.
    validate: ({ amount }) => ({ amount: !amount && EVENT_WORDS.enterAmount() }),
    submit: ({ mode, amount }) =>
      saveSettings(workspace, (settings, summary) => {
        const current = potOf(summary, settings, workspace.guests) ?? pot;
        // The known totals are the one the form builds on and those it has sent itself. Say it
        // began at 200,000 and a top-up of 50,000 got no reply: the pot now holds 200,000 or
        // 250,000, both pass, and the retry declares 250,000 again because `storedPot` is still
        // the old one.
        if (!storedPot || ![storedPot.collectedTzs, ...tried].includes(current.collectedTzs)) {
          // The new base is set before the question is asked, so saving again passes the check and
          // adds to this total.
          storedPot = current;
          tried.clear();
          // Only a top-up can count money twice. The other modes declare an absolute total and go
          // on without a question.
          if (mode === 'partial') return askWhetherCounted(current);
        }
        const declared = declaredTotal(pot, storedPot, mode, amount ?? 0);
        // Both notes are made before the save goes out, since a lost reply would leave no later
        // moment for them.
        tried.add(declared);
        unanswered = declared;
        return { familyPaidAmountTzs: declared };
      }),
    success: EVENT_WORDS.saved(),
    // A confirmed save settles the total, so the next form need not doubt it.
    onSaved: () => (unanswered = undefined),
    body: ({ fields, values, set }) => (
      <>
        <RadioField
          field={fields.mode}
          aria-label={lang('Kind of payment', 'Aina ya malipo')}
          layout="row"
          options={(['full', 'partial', 'specific'] as const).map((value) => ({ value, label: modes[value].name }))}
          onChange={(mode) => {
            set({ amount: modes[mode].offered });
            // Waits for the next frame, so that the new amount is drawn before its text is
            // selected.
            if (mode !== 'full') requestAnimationFrame(() => amountBox.current?.select());
          }}
        />
        <MoneyField
          field={fields.amount}
          required
          nullable
          label={modes[values.mode].label}
          hint={modes[values.mode].hint}
          inputRef={amountBox}
          readOnly={values.mode === 'full' && pot.remainingTzs > 0}
        />
        <AmountChips
          chips={modes[values.mode].chips}
          amount={values.amount}
          onPick={(amount) => {
            set({ amount });
            amountBox.current?.focus();
          }}
        />
      </>
    ),
  });
});
