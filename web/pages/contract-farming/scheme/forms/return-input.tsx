/*
 * Asks how much of an input issue came back and on which day, then posts it as a further `inputs`
 * action with a negative quantity. The quantity, its worth and the first day all derive from the
 * issue passed in, and the text under the fields recalculates the worth as the quantity changes.
 * Whether the issue was recoverable decides if the farmer's debt or the company's costs are said
 * to shrink.
 */
import { calendarDay } from '#contract/calendar-day.ts';
import { detailNames } from '#contract/farming/detail-names.ts';
import { type InputIssue, isRecoverable, issuedAt, issuedQuantity, issuedValue } from '#contract/farming/scheme.ts';
import { roundMoney } from '#contract/money.ts';
import { lang } from '#core/language.ts';
import { formatMoney, formatQuantity } from '#core/money.ts';
import { companyData } from '#core/session/company-data.ts';
import { actingUserId } from '#core/session/session-store.ts';
import { Text } from '#ui/display/text.tsx';
import { DateField } from '#ui/form/date-field.tsx';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { NumberField } from '#ui/form/number-field.tsx';
import { inputTypeOf } from '../records/record-kinds.ts';
import { farmerShown, idOfInput, referenceTo } from '../scheme-data.ts';

/** Takes back goods that were issued by mistake, as an issue of less than nothing. */
export async function openReturnDialog(input: InputIssue): Promise<void> {
  const issued = issuedQuantity(input);
  // The returned share of what the issue was worth: of 20 issued for 50,000, a return of 5 is
  // worth 50,000 × 5 / 20 = 12,500. An emptied quantity counts as 0, so the sentence still reads.
  const worth = (quantity: number | null) => formatMoney(roundMoney((issuedValue(input) * (quantity ?? 0)) / issued));
  const issuedOn = calendarDay(issuedAt(input));
  // Starts as a full return on the day of issue, which cancels the issue outright.
  const initial: { quantity: number | null; day: string } = { quantity: issued, day: issuedOn };
  await openFormDialog({
    title: lang('Return Input', 'Rudisha Pembejeo'),
    description: `${idOfInput(input)} · ${inputTypeOf(input)} · ${farmerShown(input)}`,
    submitLabel: lang('Return', 'Rudisha'),
    initial,
    // The limits keep a return above zero and no larger than the issue, and the day no earlier
    // than the issue's own. Without them the minus sign added on submit could take back more than
    // was handed out.
    body: ({ fields, values }) => (
      <>
        <NumberField
          label={lang('Quantity returned', 'Idadi inayorudishwa')}
          hint={lang(`Of ${formatQuantity(issued)} issued`, `Kati ya ${formatQuantity(issued)} zilizotolewa`)}
          nullable
          required
          min={0.001}
          max={issued}
          field={fields.quantity}
        />
        <DateField
          label={lang(...detailNames('Date'))}
          hint={lang(
            'As if they had never been issued. If they really were, choose the day they came back.',
            'Kana kwamba hazikutolewa. Kama zilitolewa kweli, chagua siku zilizorudi.',
          )}
          required
          min={issuedOn}
          field={fields.day}
        />
        <Text>
          {isRecoverable(input)
            ? lang(
                `The goods go back into stock, and ${worth(values.quantity)} is taken off what the farmer owes.`,
                `Bidhaa zinarudi kwenye stoki, na ${worth(values.quantity)} zinapunguzwa kwenye deni la mkulima.`,
              )
            : lang(
                `The goods go back into stock, and ${worth(values.quantity)} is taken off your costs.`,
                `Bidhaa zinarudi kwenye stoki, na ${worth(values.quantity)} zinapunguzwa kwenye gharama zako.`,
              )}
        </Text>
      </>
    ),
    // The form keeps a positive quantity and the sign is turned only here: 5 is sent as "-5". The
    // issue number ties the return to its issue, while farmer and input type are repeated from it
    // and cannot be edited.
    submit: ({ quantity, day }) =>
      companyData.call('POST /contract-farming/actions', {
        body: {
          actionType: 'inputs',
          actorUserId: actingUserId(),
          details: {
            'Issue number': idOfInput(input),
            Farmer: referenceTo(input),
            'Input type': inputTypeOf(input),
            Quantity: String(-(quantity ?? 0)),
            Date: day,
          },
        },
      }),
    success: lang('Input returned.', 'Pembejeo zimerudishwa.'),
    failure: lang('The input was not returned. Please retry.', 'Pembejeo hazikurudishwa. Jaribu tena.'),
  });
}
