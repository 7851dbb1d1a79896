/*
 * Settles the amount to put on a job's invoice, and whether to pay it from money already received.
 * It loads the charges and ledger entries, sums those of the job, and opens a dialog only if the
 * charges exceed the agreed total or some money is held. Otherwise the agreed total is returned at
 * once. Nothing is invoiced here: the caller gets the answer and acts on it.
 */
import { isBilled, stands } from '#contract/fleet/clearing/charge-rules.ts';
import type { ClearingJob } from '#contract/fleet/clearing/clearing-records.ts';
import { roundMoney, sumBy } from '#contract/money.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { SelectField } from '#ui/form/select-field.tsx';
import { SwitchField } from '#ui/form/tick-field.tsx';
import { fromRecords, rowsOf } from '../register/records.ts';

const records = fromRecords(['clearing_charge', 'client_ledger_entry'], () => true);

export interface JobSum {
  unitPrice: number;
  /**
   * Present only when true; a refusal leaves it out.
   */
  useHeld?: boolean;
}

/**
 * What a job's invoice is to say, asked where it is in doubt: the charges may come to more than the agreed total, and
 * the client may have paid already. Undefined when the question was closed.
 */
export async function askJobSum(job: ClearingJob, agreed: number): Promise<JobSum | undefined> {
  const read = await records.load();
  // If the records cannot be read, the agreed total is used without a question.
  if (!read.ok) return { unitPrice: agreed };
  const ofJob = ({ clearingJobId }: { clearingJobId?: string }) => clearingJobId === job.clearingJobId;
  const charged = roundMoney(
    sumBy(
      rowsOf('clearing_charge').filter((charge) => ofJob(charge) && isBilled(charge)),
      (charge) => charge.totalAmount,
    ),
  );
  // Only standing entries with an advanceId count as held money. A heldAmount of 0 is kept as 0,
  // and creditAmount steps in only where heldAmount is absent.
  const held = sumBy(
    rowsOf('client_ledger_entry').filter((entry) => ofJob(entry) && stands(entry) && entry.advanceId),
    (entry) => entry.heldAmount ?? entry.creditAmount,
  );
  // Charges of 700000 against an agreed 500000 raise the question; charges of 500000 or less do
  // not.
  const isInDoubt = charged > agreed;
  if (!isInDoubt && held <= 0) return { unitPrice: agreed };

  return openFormDialog<{ sum: 'agreed' | 'charges'; useHeld: boolean }, JobSum>({
    title: lang('Request invoice', 'Omba ankara'),
    size: 'small',
    description: isInDoubt
      ? lang(
          `The charges of this job come to ${formatMoney(charged)}, and its agreed total is ${formatMoney(agreed)}.`,
          `Tozo za kazi hii ni ${formatMoney(charged)}, na jumla iliyokubaliwa ni ${formatMoney(agreed)}.`,
        )
      : undefined,
    submitLabel: lang('Request invoice', 'Omba ankara'),
    initial: { sum: 'charges', useHeld: held > 0 },
    // Nothing is sent from here, so the answer is wrapped as a successful reply. The sum starts as
    // charges even when its field is hidden, hence the second look at isInDoubt: with 400000
    // charged, 500000 agreed and money held, the result stays 500000.
    submit: ({ sum, useHeld }) =>
      Promise.resolve({
        ok: true,
        status: 200,
        data: { unitPrice: isInDoubt && sum === 'charges' ? charged : agreed, ...(useHeld && { useHeld }) },
      }),
    body: ({ fields }) => (
      <>
        {isInDoubt && (
          <SelectField
            label={lang('Sum to invoice', 'Kiasi cha kuweka kwenye ankara')}
            field={fields.sum}
            options={[
              {
                value: 'charges',
                label: lang(`All charges: ${formatMoney(charged)}`, `Tozo zote: ${formatMoney(charged)}`),
              },
              {
                value: 'agreed',
                label: lang(`Agreed total: ${formatMoney(agreed)}`, `Jumla iliyokubaliwa: ${formatMoney(agreed)}`),
              },
            ]}
          />
        )}
        {held > 0 && (
          <SwitchField
            label={lang(
              `Pay it from the ${formatMoney(held)} received before`,
              `Ilipe kutoka ${formatMoney(held)} zilizopokelewa kabla`,
            )}
            field={fields.useHeld}
          />
        )}
      </>
    ),
  });
}
