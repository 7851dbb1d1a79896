/*
 * Answers the fleet module's requests that no single register covers: status moves, activity,
 * links to other modules, invoices, receipts, notifications and mode settings. A request that
 * names a record passes through getRecord before anything is answered or written for it. Invoicing
 * is the longest path: the refusals run first, then the invoice is made, and only then do client
 * accounts and money already held follow it. The links written here and elsewhere through
 * linkRecord come back in the integration-refs list, where document ids are swapped for reference
 * numbers.
 */
import * as v from 'valibot';
import {
  amount,
  optionalText,
  positiveAmount,
  requiredLongText,
  requiredName,
  shortText,
  unitAmount,
} from '#contract/field-shapes.ts';
import { fleetRoles } from '#contract/fleet/fleet-roles.ts';
import { ALL_RECORD_TYPES, MODE_API, type RecordType } from '#contract/fleet/record-types.ts';
import type { RecordRef } from '#contract/fleet/register-requests.ts';
import { documents } from '#server/accounting/documents/document-store.ts';
import { defineArea } from '#server/platform/area.ts';
import { branchesInView } from '#server/platform/company/branch-scope.ts';
import type { MemberContext } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import { serve } from '#server/platform/serve.ts';
import { validate } from '#server/platform/validate.ts';
import { followInvoice } from './clearing/client-account.ts';
import { requireBilledOnce, withTax } from './clearing/job-invoices.ts';
import { requireFaresNotEarned } from './driver-cash.ts';
import { getRecord, leadsToOpenRecord } from './fleet-access.ts';
import { activities, linkRecord, modeSettings, moduleLinks, recordsOf, reminders } from './fleet-store.ts';
import { payFromHeld } from './held-amounts.ts';
import { modeOfReminder, modesReadBy } from './mode-reach.ts';
import { billedTo } from './payers.ts';
import { bill, invoiceOf, isTakenBack } from './record-invoices.ts';
import { moveRecord } from './register.ts';

const recordRef = v.object({ recordType: v.picklist(ALL_RECORD_TYPES), recordId: requiredName() });
/**
 * The values of MODE_API are admitted, not its keys, and the same values key the stored mode
 * settings.
 */
const mode = v.picklist(Object.values(MODE_API));

const linkInput = v.object({
  ...recordRef.entries,
  targetModule: requiredName(),
  targetType: requiredName(),
  targetId: requiredName(),
  status: requiredName(),
});

/**
 * An invoice needs at least one line, and each line a unit price above zero. Both customer fields
 * may be left out here, because whether one is needed depends on the record's earlier invoice,
 * which requestInvoice looks up.
 */
const invoiceInput = v.object({
  ...recordRef.entries,
  sourceReference: v.string(),
  customerId: optionalText,
  customerName: optionalText,
  useHeld: v.optional(v.boolean()),
  lines: v.pipe(
    v.array(
      v.object({
        description: requiredLongText,
        quantity: positiveAmount,
        unitPrice: v.pipe(unitAmount, v.gtValue(0)),
      }),
    ),
    v.nonEmpty(),
  ),
});

const settingsInput = v.object({
  mode,
  settings: v.record(shortText, v.union([v.boolean(), amount, v.pipe(v.string(), v.maxLength(1_000_000))])),
});

/**
 * A record type outside this set is refused before its record is even read, so a new billable type
 * must be added here too.
 */
const INVOICED = new Set<RecordType>([
  'trip',
  'clearing_job',
  'clearing_charge',
  'rental_booking',
  'rental_extra',
  'damage_record',
  'maintenance',
  'fuel_log',
]);

/**
 * Every refusal written here comes before bill, so a request they turn down has made no invoice.
 * After bill, the clearing accounts are brought in line first and held money is used last, since
 * both need the invoice that bill answers with.
 */
function requestInvoice(
  context: MemberContext,
  {
    recordType,
    recordId,
    sourceReference,
    customerId,
    customerName,
    lines,
    useHeld,
  }: v.InferOutput<typeof invoiceInput>,
) {
  // Deposits are not in INVOICED either. Tested first, they get an answer that points to the
  // booking instead of the general refusal below.
  if (recordType === 'rental_deposit')
    refuse(409, 'deposit_not_invoiced', [
      'A deposit is held as an advance. Invoice its booking instead.',
      'Amana huwekwa kama malipo ya awali. Toa ankara ya ukodishaji wake.',
    ]);
  if (!INVOICED.has(recordType))
    refuse(400, 'record_not_invoiced', ['This record does not create invoices.', 'Rekodi hii haitoi ankara.']);
  const { status } = getRecord(context, recordType, recordId);
  if (status === 'cancelled')
    refuse(409, 'record_cancelled', [
      'A cancelled record cannot be invoiced.',
      'Rekodi iliyoghairiwa haiwezi kupewa ankara.',
    ]);
  if (status === 'waived')
    refuse(409, 'record_waived', [
      'This was waived, and cannot be invoiced.',
      'Kiasi hiki kimesamehewa, na hakiwezi kupewa ankara.',
    ]);
  const ref = { recordType, recordId };
  // Read before bill runs, because the steps below compare this invoice with the one that comes
  // out.
  const earlier = invoiceOf(context, ref);
  // A customer must be named for a first invoice, or when the earlier one was taken back. While an
  // earlier invoice stands, a request without a customer passes here.
  if (!customerId && !customerName && (!earlier || isTakenBack(earlier)))
    refuse(400, 'customer_required', [
      'Add or link a customer before requesting an invoice.',
      'Weka mteja kabla ya kuomba ankara.',
    ]);
  requireBilledOnce(context, ref);
  // Checked for a trip's first invoice alone; once the trip has had one, asking again skips this.
  if (recordType === 'trip' && !earlier) requireFaresNotEarned(context, recordId);
  const { invoice, outcome } = bill(context, ref, {
    ...billedTo(context, ref, { customerId, customerName }),
    subject: sourceReference,
    lines: withTax(context, ref, lines),
  });
  if (recordType === 'clearing_job' || recordType === 'clearing_charge') {
    // When bill answers with a different invoice, the earlier one is followed as well, and before
    // the new one. If the id is unchanged, one call is enough.
    if (earlier && earlier.invoiceId !== invoice.invoiceId) followInvoice(context, ref, earlier);
    followInvoice(context, ref, invoice);
  }
  // The flag counts for clearing jobs alone, and only ledger entries with status posted are
  // offered as payment. The trip step below does not look at it.
  if (useHeld && recordType === 'clearing_job')
    payFromHeld(
      context,
      invoice,
      recordsOf('client_ledger_entry').list(context, { clearingJobId: recordId, status: 'posted' }),
    );
  // Cash that a driver handed in before the trip had an invoice.
  if (recordType === 'trip')
    payFromHeld(context, invoice, recordsOf('driver_float').list(context, { tripId: recordId }));
  // The name is taken from the invoice, not from the request, which may have sent only a customer
  // id or no customer at all. It is renamed because customerName is already a parameter.
  const { invoiceId, referenceNumber, customerName: billedName } = invoice;
  return { invoiceId, referenceNumber, customerName: billedName, outcome };
}

/**
 * Reads the receipt number off the record's invoice; nothing is requested from outside here. Until
 * the number is there the answer is pending, with the invoice's own fiscal status if it has one,
 * and no link is written. Once it is there, the link is recorded and the number returned.
 */
function fetchReceipt(context: MemberContext, ref: RecordRef) {
  // The record itself is not used. The call is made so that a record the member may not open is
  // stopped before its invoice is read.
  getRecord(context, ref.recordType, ref.recordId);
  const { fiscalReceiptNumber, fiscalizationStatus } =
    invoiceOf(context, ref) ?? refuse(409, 'no_tarvolt_invoice', ['Request an invoice first.', 'Omba ankara kwanza.']);
  if (!fiscalReceiptNumber) return { pending: true, status: fiscalizationStatus ?? 'pending' };
  linkRecord(context, {
    ...ref,
    targetModule: 'tra_vfd',
    targetType: 'efd_receipt',
    targetId: fiscalReceiptNumber,
    status: 'ready',
  });
  return { fiscalReceiptNumber };
}

const viewing = { permission: fleetRoles.right('records.view') };
const billing = { permission: fleetRoles.right('finance.manage') };

export const registerArea = defineArea({
  modules: ['tarvolt360'],
  routes: [
    serve(
      'POST /tarvolt360/records/transition',
      { body: v.object({ ...recordRef.entries, status: requiredName() }) },
      (context) => {
        // This route names no permission, because the right depends on the record type in the
        // body. moveRecord requires the write right for that type, and checks the status against
        // the type's flow.
        const { recordType, recordId, status } = context.body;
        return moveRecord(context, recordType, recordId, status);
      },
    ),
    serve('GET /tarvolt360/activity', viewing, (context) => {
      const ref = validate(recordRef, context.query);
      getRecord(context, ref.recordType, ref.recordId);
      return { activities: activities.latest(context, 100, ref) };
    }),
    serve('GET /tarvolt360/integration-refs', viewing, (context) => ({
      integrationRefs: moduleLinks
        .list(context, {}, { descending: true })
        .filter(leadsToOpenRecord(context))
        .map(({ cost: _cost, billed: _billed, ...link }) => {
          // A link's target may be a document id or some other module's reference. A match in the
          // store or the trash is shown by its reference number; a target that matches neither
          // keeps its stored id.
          const kept = documents.find(context, link.targetId);
          const document = kept ?? documents.findInTrash(context, link.targetId);
          // Void means the document was found only in the trash, or is kept with status voided. An
          // unmatched target leaves this undefined, so the link's own status stands.
          const isVoid = document && (!kept || kept.status === 'voided');
          return {
            ...link,
            targetId: document?.referenceNumber ?? link.targetId,
            ...(isVoid && { status: 'void' }),
          };
        }),
    })),
    serve('POST /tarvolt360/integration-refs', { ...billing, body: linkInput }, (context) => {
      const { recordType, recordId, targetModule } = context.body;
      getRecord(context, recordType, recordId);
      // This holds only for links sent to this route. Server code that calls linkRecord directly,
      // as the rental deposits do, may still write accounting links.
      if (targetModule === 'accounting')
        refuse(400, 'invalid_request', [
          'Links to Accounting are made by the documents themselves.',
          'Viungo vya Uhasibu huwekwa na hati zenyewe.',
        ]);
      return linkRecord(context, context.body);
    }),
    serve('POST /tarvolt360/accounting/invoice-requests', { ...billing, body: invoiceInput }, (context) =>
      requestInvoice(context, context.body),
    ),
    serve('POST /tarvolt360/receipts/fetch', { ...billing, body: recordRef }, (context) =>
      fetchReceipt(context, context.body),
    ),
    serve('GET /tarvolt360/notifications', viewing, (context) => {
      // At most 100 reminders are read, newest first, and the filter by mode comes after that, so
      // the answer can hold fewer.
      const options = { descending: true, limit: 100, branchIds: branchesInView(context, 'all') };
      const modes = modesReadBy(context);
      const told = reminders.list(context, {}, options);
      return { notifications: told.filter(({ eventName }) => modes.includes(modeOfReminder(eventName))) };
    }),
    serve('GET /tarvolt360/mode-settings', viewing, (context) => ({
      settings: modeSettings.read(context)[validate(v.object({ mode }), context.query).mode] ?? {},
    })),
    serve(
      'POST /tarvolt360/mode-settings',
      { permission: fleetRoles.right('settings.manage'), body: settingsInput },
      (context) => {
        // Sent keys are laid over the stored ones of the same mode, so a key left out keeps its
        // value: stored {a: true, b: 5} with {b: 7} sent gives {a: true, b: 7}. A mode that was
        // never saved starts from nothing.
        const settings = { ...modeSettings.read(context)[context.body.mode], ...context.body.settings };
        modeSettings.merge(context, { [context.body.mode]: settings });
        return { settings };
      },
    ),
  ],
});
