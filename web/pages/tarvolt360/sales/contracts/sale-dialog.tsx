/*
 * Runs the dialog that sells a vehicle, for cash or on contract, and opens the saved sale
 * afterwards. openSale loads the vehicles, fills in the chosen unit's prices and shows SaleDialog,
 * which holds one form across all its stages. Each submit either moves one stage on or, at the
 * last stage, saves. From the second stage a contract also gets a quote, made from the same body
 * that is later saved.
 */
import { useSignal } from '@preact/signals';
import { useMemo, useRef } from 'preact/hooks';
import { recordId, textIn } from '#contract/fleet/record-types.ts';
import type { SaleRequest } from '#contract/fleet/sales/sales-records.ts';
import { salesVehicleTitle } from '#contract/fleet/sales/sales-rules.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { mapResult } from '#core/requests/request.ts';
import { QuoteCard, useQuote } from '#features/instalments/quote-card.tsx';
import { Button } from '#ui/actions/button.tsx';
import { WORDS } from '#ui/common-words.ts';
import { Facts } from '#ui/display/facts.tsx';
import { toast } from '#ui/feedback/toast.tsx';
import { FormDialog } from '#ui/form/form-dialog.tsx';
import { FormGrid } from '#ui/form/form-layout.tsx';
import { type FormState, useForm } from '#ui/form/use-form.ts';
import { openDialog, forDialog } from '#ui/overlay/open-dialog.tsx';
import { Grid } from '#ui/screen/layout.tsx';
import { Stepper } from '#ui/screen/stepper.tsx';
import { notes } from '../../forms/fields.tsx';
import type { FormValues } from '../../forms/form-spec.ts';
import { newBuyer } from '../../forms/namesakes.ts';
import { firstValues, FormFields, saveRecord, sentValues } from '../../forms/record-form.tsx';
import { openRecord } from '../../register/openers.ts';
import { findRecord, fleetData, listOf } from '../../register/records.ts';
import { TRADE } from '../../register/trade-words.ts';
import { newBuyerFields, paymentFields, unitPicker, valuesOfUnit } from './sale-fields.tsx';

/**
 * Positions in the stages array, so their order must match it. A contract goes 0, 1, 2 and saves
 * at 2; a cash sale saves at 1 and never reaches the review.
 */
const [BUYER, PAYMENT, REVIEW] = [0, 1, 2];

async function runQuote(body: SaleRequest) {
  return mapResult(await fleetData.call('POST /tarvolt360/sales-agreements/quote', { body }), ({ quote }) => quote);
}

/**
 * Sums up what was entered before the contract is saved. A vehicle that cannot be found leaves its
 * line without a value.
 */
function Review({ values }: { values: FormValues }) {
  const unit = findRecord('sales_vehicle', textIn(values, 'salesVehicleId'));
  // Takes the label and the formatting of these three from the payment fields themselves, so the
  // review cannot word them differently. Passing false is right because only a contract has a
  // review stage.
  const shown = paymentFields(false).filter(({ name = '' }) =>
    ['depositPaidNow', 'depositMethod', 'handoverDate'].includes(name),
  );
  return (
    <Facts
      layout="rows"
      facts={[
        { label: TRADE.buyer(), value: dotted(textIn(values, 'customerName'), textIn(values, 'customerPhone')) },
        { label: TRADE.guarantor(), value: dotted(textIn(values, 'guarantorName'), textIn(values, 'guarantorPhone')) },
        { label: TRADE.vehicle(), value: unit && salesVehicleTitle(unit) },
        ...shown.map(({ label = '', show }) => ({ label, value: show?.(values) })),
      ]}
    />
  );
}

function SaleDialog({ isCash, given, onSaved }: { isCash: boolean; given: object; onSaved: (sale: object) => void }) {
  const stage = useSignal(BUYER);
  // Built once for each dialog. newBuyerFields keeps the known name of the buyer in a closure, and
  // rebuilding the fields on a redraw would lose it halfway through an edit.
  const stages = useMemo(() => [[unitPicker(isCash), ...newBuyerFields(isCash)], paymentFields(isCash), [notes()]], []);
  const last = isCash ? PAYMENT : REVIEW;
  /** A buyer who was told apart by phone gets that number added, which may still be corrected. */
  const typedName = useRef<FormValues>({});

  function bodyOf(values: FormValues) {
    // Collects the fields of all stages, not just the open one. Empty texts and nulls are left
    // out, but an amount of 0 stays in.
    const filled = Object.entries(sentValues(stages.flat(), values)).filter(
      ([, value]) => value !== '' && value !== null,
    );
    // The sale type and the vehicle come after the spread, so they win over anything the fields
    // sent under the same names.
    return {
      ...Object.fromEntries(filled),
      saleType: isCash ? 'cash' : 'contract',
      salesVehicleId: textIn(values, 'salesVehicleId'),
    } as const;
  }

  const sent = useRef<FormValues>(undefined);
  // Every step forward is a submit, so that the fields of the stage are checked before they leave the screen.
  const form: FormState<FormValues, object> = useForm<FormValues, object>({
    initial: firstValues(stages.flat(), given),
    async submit(values) {
      // What was sent comes back to finish a sale whose reply was lost, whatever stage is open by now.
      const isUnfinished = values === sent.current && values !== form.values;
      if (stage.value === last || isUnfinished) {
        sent.current = values;
        return saveRecord(isCash ? 'salesCash' : 'salesAgreement', bodyOf(values));
      }
      // Only the first stage looks for namesakes. A text in reply is a message that stops the step
      // and goes back to the form; an object holds values to merge into it.
      const buyer = stage.value === BUYER ? await newBuyer(values) : {};
      if (typeof buyer === 'string') return buyer;
      // When the check changed the buyer's name, the name as typed is kept here, and goBack puts
      // it back. Otherwise an empty object makes that a set of nothing.
      if (stage.value === BUYER) typedName.current = buyer.customerName ? { customerName: values.customerName } : {};
      form.set(buyer);
      stage.value += 1;
      return undefined;
    },
    onSaved,
  });

  function goBack() {
    stage.value -= 1;
    if (stage.value === BUYER) form.set(typedName.current);
  }

  // An undefined body asks for no quote: a cash sale needs none, and at the first stage there are
  // no terms yet. Past that stage a contract cannot be submitted until the quote is current.
  const quote = useQuote(!isCash && stage.value > BUYER ? bodyOf(form.values) : undefined, runQuote);
  // The key makes Preact mount the fields afresh at each stage, so no inner state of one stage's
  // inputs leaks into the next.
  const fields = <FormFields key={stage.value} fields={stages[stage.value] ?? []} form={form} />;
  const steps = [lang('Vehicle and buyer', 'Chombo na mnunuzi'), lang('Payment', 'Malipo'), lang('Review', 'Hakiki')];

  return (
    <FormDialog
      form={form}
      size="wide"
      title={isCash ? TRADE.cashSale() : TRADE.sellOnContract()}
      footer={
        stage.value > BUYER && (
          <Button disabled={form.busy.value} onClick={goBack}>
            {WORDS.back()}
          </Button>
        )
      }
      submitDisabled={!isCash && stage.value > BUYER && !quote.isCurrent}
      submitLabel={stage.value === last ? lang('Save sale', 'Hifadhi mauzo') : lang('Next', 'Endelea')}
    >
      <Stepper current={stage.value} steps={steps.slice(0, last + 1)} />
      {isCash || stage.value === BUYER ? (
        fields
      ) : (
        <Grid columns="main-side" align="start">
          <FormGrid>
            {stage.value === REVIEW && <Review values={form.values} />}
            {fields}
          </FormGrid>
          <QuoteCard answer={quote.answer} retry={quote.retry} intervalDays={Number(form.values.intervalDays)} />
        </Grid>
      )}
    </FormDialog>
  );
}

/**
 * Resolves to the saved sale, or to undefined when the vehicles could not be loaded or the dialog
 * was closed without saving.
 */
export async function openSale(isCash: boolean, values: object): Promise<object | undefined> {
  if (!(await forDialog(listOf('sales_vehicle').load()))) return undefined;
  const unit = findRecord('sales_vehicle', textIn(values, 'salesVehicleId'));
  // The unit's prices override those the caller gave. Without a matching unit the caller's values
  // are used as they are.
  const given = { ...values, ...(unit && valuesOfUnit(unit, isCash)) };
  const sale = await openDialog<object>((close) => <SaleDialog isCash={isCash} given={given} onSaved={close} />);
  if (!sale) return undefined;
  toast(
    lang(
      `Contract ${textIn(sale, 'agreementNumber')} saved.`,
      `Mkataba ${textIn(sale, 'agreementNumber')} umehifadhiwa.`,
    ),
  );
  // Not awaited, so the caller gets the sale without waiting for the record to open.
  void openRecord('sales_agreement', recordId(sale, 'sales_agreement'));
  return sale;
}
