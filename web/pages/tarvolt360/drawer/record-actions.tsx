/*
 * Changes the status of a register record and carries its money to Accounting through invoice
 * requests, receipts and reference links. A status change is checked, confirmed where needed and
 * posted, and only then do the notices follow. An invoice request looks for the payer on the
 * record and its parents, asks for a customer if none is known, and sends a booking's open extras
 * and damage after the booking itself. Wherever isInvoiced is consulted, moduleLinks has been
 * loaded just before, an order that has to be kept. accountingActions offers the invoice, link and
 * receipt steps as a menu.
 */
import { FileText, Link, ReceiptText } from 'lucide-preact';
import { namesCustomer } from '#contract/fleet/fleet-rules.ts';
import {
  billableAmount,
  firstTextIn,
  type FleetRecord,
  modeForRecord,
  recordId,
  type RecordType,
  textIn,
} from '#contract/fleet/record-types.ts';
import type { InvoiceOutcome } from '#contract/fleet/register-requests.ts';
import { lang } from '#core/language.ts';
import { moduleLink } from '#core/page-navigation.ts';
import type { Result } from '#core/requests/request.ts';
import { hasAppAccess } from '#core/session/landing/access.ts';
import { askAndGoTo } from '#shell/links/leaving.ts';
import type { Action } from '#ui/actions/menu.tsx';
import { runRequest } from '#ui/actions/run-request.ts';
import { WORDS } from '#ui/common-words.ts';
import { toast } from '#ui/feedback/toast.tsx';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { TextField } from '#ui/form/text-field.tsx';
import { present } from '#ui/present.ts';
import type { JobSum } from '../clearing/job-sum.tsx';
import type { FormValues } from '../forms/form-spec.ts';
import { customer } from '../forms/other-module-pickers.tsx';
import { firstValues } from '../forms/record-form.tsx';
import { label, recordTitle } from '../register/display.ts';
import { INVOICED, tellOfInvoice } from '../register/invoice-notices.ts';
import { findRecord, fleetData, isInvoiced, listOf, may, moduleLinks, rowsOf } from '../register/records.ts';

const LONG_ENOUGH_TO_CHOOSE_MS = 15_000;

/**
 * Decides only the wording of the cancel question. The taking back itself is not done here, so a
 * type added to the set must already behave that way.
 */
const TAKEN_BACK = new Set<RecordType>(['fuel_log', 'fuel_tank_txn', 'tyre_record', 'parts_usage', 'work_order']);

/**
 * Names a record in the body of every request made here. The type has to be the record's own,
 * since it decides which field holds the id.
 */
const refOf = (type: RecordType, record: object) => ({ recordType: type, recordId: recordId(record, type) });

/** What cannot be taken back is asked about first. */
function questionBefore(type: RecordType, status: string): string | undefined {
  // Goes by the status alone, whatever the type of the record.
  if (status === 'forfeited')
    return lang(
      'Keep the whole deposit? It pays the booking’s open invoices, and the rest becomes an invoice that it pays too.',
      'Chukua amana yote? Italipa ankara za ukodishaji ambazo hazijalipwa, na kiasi kitakachobaki kitatolewa ankara inayolipwa kwa amana hiyohiyo.',
    );
  // No question is returned for any other status, nor for cancelling a customs bond, and the
  // request then goes out unasked.
  if (status !== 'cancelled' || type === 'customs_bond') return undefined;
  return TAKEN_BACK.has(type)
    ? lang(
        'Cancel this record? Its cost, litres and stock are taken back, and it stays cancelled.',
        'Ghairi rekodi hii? Gharama, lita na stoki yake zitarudishwa, na itabaki imeghairiwa.',
      )
    : lang('Cancel this record? It stays cancelled.', 'Ghairi rekodi hii? Itabaki imeghairiwa.');
}

/** Cash from a trip that names no customer belongs to nobody known, until Accounting is told that it was earned. */
function tellOfFares(): void {
  // The button is added only for someone with access to Accounting. Without it false is spread,
  // which adds nothing, and the notice is text alone.
  toast(
    lang(
      'Reconciled. The fares are held in Paid Advances, where “Convert to invoice” makes them income.',
      'Imesuluhishwa. Nauli zimeshikiliwa kwenye Malipo ya Awali, ambako “Geuza kuwa ankara” huzifanya mapato.',
    ),
    'success',
    {
      duration: LONG_ENOUGH_TO_CHOOSE_MS,
      ...(hasAppAccess('accounting') && {
        action: {
          label: WORDS.open(),
          run: () => askAndGoTo(moduleLink('accounting', { tab: 'paid-advances' })),
        },
      }),
    },
  );
}

/** Cash that a driver collected is booked on its trip. */
function tellOfLackingTrip(): void {
  toast(
    lang(
      'This cash names no trip, so it can’t be booked. Choose the trip by “Edit”, or cancel this entry and record the money in Accounting.',
      'Fedha hizi hazina safari, kwa hiyo haziwezi kuingizwa kwenye vitabu. Chagua safari kwa “Hariri”, au ghairi ingizo hili na urekodi pesa kwenye Uhasibu.',
    ),
    'warning',
    { duration: LONG_ENOUGH_TO_CHOOSE_MS },
  );
}

/**
 * The order matters: refusals come first, then the offer for extra days, then the trip is looked
 * up, and the status is posted last. Everything that can stop the change without a request is
 * settled before the server hears of it.
 */
export async function transitionRecord(type: RecordType, record: FleetRecord, status: string): Promise<void> {
  if (!status || status === record.status) return toast(lang('Status unchanged.', 'Hali haijabadilika.'), 'info');
  // True only for collected cash that is being reconciled. Other floats, and other statuses of the
  // same float, skip the checks on the trip.
  const isHandedIn = status === 'reconciled' && textIn(record, 'floatType') === 'cod_collection';
  // Returns before anything is sent, so the entry keeps its status until a trip is chosen.
  if (isHandedIn && !textIn(record, 'tripId')) return tellOfLackingTrip();
  // Once the hire is completed, nobody looks for its extra days.
  const isLonger =
    type === 'rental_booking' &&
    status === 'completed' &&
    (await (await import('../rental/late-return.ts')).offerBeforeCompletion(recordId(record, type)));
  const trip = isHandedIn ? await parentOf(record, 'trip') : undefined;
  // The links are needed only to answer isInvoiced on the next line, so they are not loaded when
  // there is no trip.
  if (trip) await moduleLinks.load();
  // All three must hold: the trip was found, it names no customer, and it has no invoice yet. A
  // trip that names a customer gets the plain success text.
  const isOfNobody = trip !== undefined && !namesCustomer(trip) && !isInvoiced(recordId(trip, 'trip'));
  // The plain success text is held back where another notice tells more: the one about the fares,
  // or the offer for a longer hire.
  const isDone = await runRequest({
    confirm: questionBefore(type, status),
    request: () => fleetData.call('POST /tarvolt360/records/transition', { body: { ...refOf(type, record), status } }),
    success:
      isOfNobody || isLonger ? '' : lang(`Status updated to ${label(status)}.`, `Hali sasa ni: ${label(status)}.`),
  });
  if (isDone && isOfNobody) tellOfFares();
  // Waits for the posted change, and is skipped when that was declined or failed.
  if (isDone) await tellOfInvoice(type, record);
}

/**
 * Finds the record of the given type that this one refers to by id. Given a record of that very
 * type, it finds the register's own copy, which lets requestInvoice treat a job or booking as its
 * own parent.
 */
async function parentOf(record: object, type: RecordType): Promise<object | undefined> {
  const id = recordId(record, type);
  // The list is loaded first, because findRecord looks only among the records at hand. Without an
  // id there is nothing to load.
  if (id) await listOf(type).load();
  return findRecord(type, id);
}

interface Invoiced {
  outcome?: InvoiceOutcome;
  referenceNumber?: string;
  customerName?: string;
}

/**
 * Words the answer to an invoice request. The two precise sentences need a reference number; a
 * reply without one gets the general sentence, whatever its outcome.
 */
function outcomeOf({ outcome, referenceNumber, customerName }: Invoiced): string {
  if (outcome === 'unchanged' && referenceNumber) {
    // The name brings its own leading space and preposition, so the sentence also reads well
    // without a customer: "Already invoiced on INV-7."
    const [to, ya] = customerName ? [` to ${customerName}`, ` ya ${customerName}`] : ['', ''];
    return lang(
      `Already invoiced on ${referenceNumber}${to}. The amount has not changed since.`,
      `Tayari iko kwenye ankara ${referenceNumber}${ya}. Kiasi hakijabadilika tangu hapo.`,
    );
  }
  if (outcome === 'updated' && referenceNumber)
    return lang(`Invoice ${referenceNumber} is now up to date.`, `Ankara ${referenceNumber} sasa imesasishwa.`);
  return lang('Invoice requested through Accounting.', 'Ankara imeombwa kupitia Uhasibu.');
}

/** The extras and the damage that a booking's customer owes have invoices of their own, and none may be forgotten. */
async function notYetInvoiced(bookingId: string): Promise<(readonly [RecordType, object])[]> {
  // Both lists and the links are independent of each other, so they load together; all three must
  // be there before the filters below run.
  await Promise.all([listOf('rental_extra').load(), listOf('damage_record').load(), moduleLinks.load()]);
  // Each record is paired with its type, because the id, the title and the request all depend on
  // it. The two kinds qualify differently: an extra has to be confirmed, while damage counts
  // unless waived and needs a charge above zero.
  const owed = [
    ...rowsOf('rental_extra')
      .filter(({ status }) => status === 'confirmed')
      .map((extra) => ['rental_extra', extra] as const),
    ...rowsOf('damage_record')
      .filter(({ status, customerChargeAmount = 0 }) => status !== 'waived' && customerChargeAmount > 0)
      .map((damage) => ['damage_record', damage] as const),
  ];
  // The lists hold the records of all bookings, so the booking is matched here. A part with no
  // billable amount, or with an invoice already, is left out.
  return owed.filter(
    ([type, record]) =>
      record.bookingId === bookingId && billableAmount(record) > 0 && !isInvoiced(recordId(record, type)),
  );
}

interface InvoicedCustomer {
  customerId: string;
  customerName: string;
}

/** For a record that names no customer, as a repair or a fuel log never does. */
function askCustomer(): Promise<InvoicedCustomer | undefined> {
  const field = customer('customerId', 'customerName', WORDS.customer(), { required: true });
  return openFormDialog<FormValues, InvoicedCustomer>({
    title: lang('Request invoice', 'Omba ankara'),
    size: 'small',
    submitLabel: lang('Request invoice', 'Omba ankara'),
    initial: firstValues([field], {}),
    // Nothing is sent at this point. The dialog expects a reply, so the chosen customer is wrapped
    // as a successful one and becomes the dialog's result.
    submit: (values) =>
      Promise.resolve({
        ok: true,
        status: 200,
        data: { customerId: textIn(values, 'customerId'), customerName: textIn(values, 'customerName') },
      }),
    body: (form) => field.draw(form),
  });
}

/**
 * Every question is asked before the first request, and closing any of them ends the whole thing
 * with nothing sent. The third argument is the customer chosen after a refusal, and is passed only
 * by the call at the end of this function.
 */
export async function requestInvoice(type: RecordType, record: object, chosen?: InvoicedCustomer): Promise<void> {
  // The order is the precedence: the record itself, then its clearing job, then its booking. A
  // parent that was not found stays in the list as undefined.
  const payers = [record, await parentOf(record, 'clearing_job'), await parentOf(record, 'rental_booking')];
  // Tries all the given field names on one payer before moving to the next, so a clientId on the
  // record wins over a customerId on its job.
  const firstOf = (...fields: string[]) => payers.map((payer) => firstTextIn(payer, ...fields)).find(Boolean);
  const unitPrice = billableAmount(record);
  // Written as a negation so that NaN is refused too, which a test for zero or less would let
  // through.
  if (!(unitPrice > 0))
    return toast(
      lang('Add a billable amount before requesting an invoice.', 'Weka kiasi cha kutoza kabla ya kuomba ankara.'),
      'warning',
    );
  const named = { customerId: firstOf('customerId', 'clientId'), customerName: firstOf('customerName', 'clientName') };
  await moduleLinks.load();
  // An invoice that the record has already keeps its customer.
  const isKnown = Boolean(named.customerId || named.customerName) || isInvoiced(recordId(record, type));
  // A customer chosen earlier wins, then the one found on the records, and the dialog opens only
  // when neither exists.
  const payer = chosen ?? (isKnown ? named : await askCustomer());
  if (!payer) return;

  // Relies on parentOf above, which has already loaded the jobs. A clearing job that is found
  // there gets a question about its sum; anything else is billed at its full amount.
  const job = type === 'clearing_job' ? findRecord(type, recordId(record, type)) : undefined;
  const sum: JobSum | undefined = job
    ? await (await import('../clearing/job-sum.tsx')).askJobSum(job, unitPrice)
    : { unitPrice };
  if (!sum) return;
  // Only a booking has parts. They are collected before the request, so the loop below works
  // through a fixed list.
  const parts = type === 'rental_booking' ? await notYetInvoiced(recordId(record, type)) : [];
  // Used for the record and for each part alike, always with the same payer. The quantity is 1, so
  // the unit price is the whole amount of the line.
  function ask(one: RecordType, billed: object, price: JobSum) {
    const title = recordTitle(one, billed);
    const body = {
      mode: modeForRecord(one),
      ...refOf(one, billed),
      sourceReference: title,
      ...payer,
      lines: [{ description: title, quantity: 1, unitPrice: price.unitPrice }],
      useHeld: price.useHeld,
    };
    return fleetData.call('POST /tarvolt360/accounting/invoice-requests', { body });
  }
  // Set inside the request and read after it, since runRequest passes on only whether it
  // succeeded.
  let lacksCustomer = false;
  await runRequest({
    async request() {
      let reply: Result<Invoiced> = await ask(type, record, sum);
      // A 400 is taken to mean a missing customer only when none was sent. With a customer in the
      // body, the same status is an ordinary failure.
      lacksCustomer = !reply.ok && reply.status === 400 && !payer.customerId && !payer.customerName;
      // Where the booking's own can no longer change, the answer says so, and the others go out all the same.
      const kept = !reply.ok && reply.data.error === 'invoice_kept' ? reply : undefined;
      // The parts go one at a time, and the first that fails stops the rest. With three parts and
      // a failure on the second, the third is not sent and the second's reply is the one reported.
      for (const [one, part] of parts)
        if (reply.ok || reply === kept) reply = await ask(one, part, { unitPrice: billableAmount(part) });
      // When all the parts went through but the booking's own invoice was kept, that answer is
      // reported, so it is not hidden behind the success of the last part.
      return reply.ok && kept ? kept : reply;
    },
    success: outcomeOf,
  });
  // One that was credited in full is replaced, and may have gone to the wrong customer.
  const next = lacksCustomer && (await askCustomer());
  // Starts over from the top with the chosen customer, so a clearing job's sum is asked for again.
  // The field is required, so lacksCustomer cannot become true a second time and the call repeats
  // once at most.
  if (next) await requestInvoice(type, record, next);
}

function fetchReceipt(type: RecordType, record: object): Promise<boolean> {
  return runRequest({
    request: () => fleetData.call('POST /tarvolt360/receipts/fetch', { body: refOf(type, record) }),
    success({ pending, status = 'pending', fiscalReceiptNumber: number }) {
      // Checked before the number, so a pending receipt is reported as such even if a number came
      // with it.
      if (pending)
        return lang(
          `Receipt not yet fiscalised (status: ${label(status)}).`,
          `Risiti bado haijawasilishwa TRA (hali: ${label(status)}).`,
        );
      return number
        ? lang(`EFD receipt ${number} linked.`, `Risiti ya EFD ${number} imeunganishwa.`)
        : lang('No receipt available yet.', 'Bado hakuna risiti.');
    },
    failure: {
      codes: {
        no_tarvolt_invoice: lang('Request an invoice first.', 'Omba ankara kwanza.'),
        receipt_not_owned: lang(
          'Receipt does not belong to this Tarvolt record.',
          'Risiti si ya rekodi hii ya Tarvolt.',
        ),
      },
    },
  });
}

/**
 * Builds the menu entry for both kinds of link. They differ only in wording, target type and the
 * status that is stored: ready for a receipt, linked for a payment.
 */
function linkAction(type: RecordType, record: object, targetModule: 'payments' | 'tra_vfd'): Action {
  const { title, caption, targetType, status } =
    targetModule === 'tra_vfd'
      ? {
          title: lang('Link EFD receipt', 'Unganisha risiti ya EFD'),
          caption: lang('Receipt reference', 'Kumbukumbu ya risiti'),
          targetType: 'efd_receipt',
          status: 'ready',
        }
      : {
          title: lang('Link payment', 'Unganisha malipo'),
          caption: lang('Payment reference', 'Kumbukumbu ya malipo'),
          targetType: 'payment',
          status: 'linked',
        };
  const run = () =>
    openFormDialog({
      title,
      size: 'small',
      submitLabel: lang('Save link', 'Hifadhi kiungo'),
      initial: { targetId: '', targetType },
      // The type can be edited, but a blank one falls back to the default: clearing the field on a
      // payment link still sends "payment". Both values are trimmed first.
      submit: (values) =>
        fleetData.call('POST /tarvolt360/integration-refs', {
          body: {
            mode: modeForRecord(type),
            ...refOf(type, record),
            targetModule,
            targetType: values.targetType.trim() || targetType,
            targetId: values.targetId.trim(),
            status,
          },
        }),
      success: lang('Reference linked.', 'Kumbukumbu imeunganishwa.'),
      body: ({ fields }) => (
        <>
          <TextField
            label={caption}
            field={fields.targetId}
            required={lang('Reference is required.', 'Kumbukumbu inahitajika.')}
          />
          <TextField label={lang('Reference type', 'Aina ya kumbukumbu')} field={fields.targetType} />
        </>
      ),
    });
  return { label: title, icon: Link, run };
}

/**
 * Gives an empty list for a type that is not invoiced, for someone without finance.manage, and for
 * a cancelled or waived record, so a caller can add the result to its menu unchecked.
 */
export function accountingActions(type: RecordType, record: object): Action[] {
  const isDropped = ['cancelled', 'waived'].includes(textIn(record, 'status'));
  if (!INVOICED.has(type) || !may('finance.manage') || isDropped) return [];
  // A deposit is held for the customer, and the booking is what is invoiced.
  const isInvoicedItself = type !== 'rental_deposit';
  // present drops the entries that are false, which leaves a deposit with the two links alone. The
  // payment link then starts the group, a part that the invoice entry plays otherwise.
  return present([
    isInvoicedItself && {
      label: lang('Request invoice', 'Omba ankara'),
      icon: FileText,
      startsGroup: true,
      run: () => requestInvoice(type, record),
    },
    { ...linkAction(type, record, 'payments'), startsGroup: !isInvoicedItself },
    linkAction(type, record, 'tra_vfd'),
    isInvoicedItself && {
      label: lang('Fetch EFD receipt', 'Leta risiti ya EFD'),
      icon: ReceiptText,
      run: () => fetchReceipt(type, record),
    },
  ]);
}
