/*
 * Serves the HTTP routes that list, issue, file, reconcile and print fiscal receipts, and the
 * routes that turn invoices into receipts. A receipt is stored as pending before it goes to the
 * device, and the shared filing functions settle its status, so handlers read the record again
 * after filing instead of answering with the copy they hold. Routes for one receipt look it up in
 * the caller's scope first, and those that must not touch a confirmed one use a stricter lookup. A
 * receipt typed by hand has no invoice, which the steps that mark invoices have to allow for.
 */
import * as v from 'valibot';
import { isInForce } from '#contract/accounting/document-status.ts';
import { documentTotals } from '#contract/accounting/document-totals.ts';
import { inBoth } from '#contract/both-languages.ts';
import { formatDayFirst } from '#contract/calendar-day.ts';
import { type ManualReceiptInput, manualReceiptInput } from '#contract/fiscal/receipt.ts';
import type { Words } from '#contract/wording.ts';
import { findAtDevice, portalReceiptPdf } from '#server/outside/fiscal-device.ts';
import { invoiceInScope } from '#server/payments/transactions.ts';
import { defineArea } from '#server/platform/area.ts';
import { getInScope, listInView, portionsInView } from '#server/platform/company/branch-scope.ts';
import { companyOf } from '#server/platform/company/members.ts';
import type { MemberContext } from '#server/platform/context.ts';
import { fileReply, removeFile, storeFile } from '#server/platform/files.ts';
import { type CsvColumns, csvResponse } from '#server/platform/http/csv-response.ts';
import { say } from '#server/platform/language.ts';
import { LONG_LIST, LongList } from '#server/platform/long-list.ts';
import { refuse } from '#server/platform/refuse.ts';
import { LongAnswer, reply, type RequestParts } from '#server/platform/route.ts';
import { serve } from '#server/platform/serve.ts';
import { statusLabel } from '#server/platform/status-words.ts';
import { nextNumber } from '#server/platform/store/counters.ts';
import { isPdf } from './capture-tasks.ts';
import { requireReady } from './devices.ts';
import {
  confirmFiled,
  fileEach,
  fileReceipt,
  isFiscalised,
  isSold,
  prepareInvoice,
  runProcessor,
} from './file-receipts.ts';
import { pageOfReceipts } from './joined-receipts.ts';
import { countsByStatus, receiptSums } from './receipt-sums.ts';
import { markInvoice, receipts, type StoredReceipt } from './receipts.ts';
import './filed-sums.ts';

/**
 * Customer and totals come from the stored requestPayload, so the export shows what was put on the
 * receipt and not the customer's present record. The totals are read with an optional chain
 * because a payload may lack them.
 */
const CSV_COLUMNS: CsvColumns<StoredReceipt> = {
  [inBoth(['Receipt', 'Risiti'])]: (receipt) => receipt.receiptNumber,
  [inBoth(['Verification code', 'Namba ya uthibitisho'])]: (receipt) => receipt.verificationCode,
  [inBoth(['Status', 'Hali'])]: ({ submissionStatus: status }) => statusLabel(status),
  [inBoth(['Submitted', 'Iliwasilishwa'])]: (receipt) => formatDayFirst(receipt.submittedAt),
  [inBoth(['Customer', 'Mteja'])]: ({ requestPayload }) => requestPayload.customerName,
  [inBoth(['Customer TIN', 'TIN ya mteja'])]: ({ requestPayload }) => requestPayload.customerTin,
  [inBoth(['Before VAT (TSh)', 'Kabla ya VAT (TSh)'])]: ({ requestPayload }) =>
    requestPayload.totals?.totalTaxExclusive,
  [inBoth(['Total (TSh)', 'Jumla (TSh)'])]: ({ requestPayload }) => requestPayload.totals?.totalTaxInclusive,
};

type OneReceipt = MemberContext & { params: { receiptRecordId: string } };

const named = (context: OneReceipt) => getInScope(context, receipts, context.params.receiptRecordId);
/**
 * Repeats submissionStatus under the name status, so an answer can be read by either key. The
 * stored record itself has no status field.
 */
const shown = (receipt: StoredReceipt) => ({ ...receipt, status: receipt.submissionStatus });

/**
 * Lets pending and failed receipts through and answers 409 for a submitted one, so a confirmed
 * receipt can be neither queued again nor reconciled a second time.
 */
function unfiled(context: OneReceipt): StoredReceipt {
  const receipt = named(context);
  return receipt.submissionStatus === 'submitted'
    ? refuse(409, 'tra_vfd_receipt_already_confirmed', [
        'This receipt is already confirmed.',
        'Risiti hii imeshathibitishwa.',
      ])
    : receipt;
}

/** A receipt that the device rejects is not kept; one that merely did not get through joins the retry queue. */
function issueByHand(context: MemberContext, { profileId, ...sale }: ManualReceiptInput): StoredReceipt {
  // The device profile is checked before anything is written, so a sale for a profile that is not
  // ready uses up no receipt number.
  requireReady(context, profileId);
  const { subtotalAmount, totalAmount } = documentTotals(sale.lines);
  // The total is worked out from the lines and not taken from the caller. The margin absorbs
  // floating-point noise: against a total of 11,800 a payment of 11,799.995 passes, while
  // 11,799.50 is off by 0.50 and is refused.
  if (Math.abs(sale.payment.amount - totalAmount) >= 0.01) {
    refuse(400, 'tra_vfd_payment_mismatch', [
      "The payment must equal the receipt's total.",
      'Malipo lazima yalingane na jumla ya risiti.',
    ]);
  }
  // The row has to exist before filing, because fileReceipt takes a stored receipt with its id. No
  // invoiceId is set, and that absence is what marks a receipt as issued by hand.
  const receipt = receipts.insert(context, {
    profileId,
    receiptNumber: nextNumber(context, 'VFD-'),
    submissionStatus: 'pending',
    requestPayload: { ...sale, totals: { totalTaxInclusive: totalAmount, totalTaxExclusive: subtotalAmount } },
    attempts: 0,
  });
  const outcome = fileReceipt(context, receipt);
  // An error with mayPass set falls through, and the caller gets 201 with the receipt as it now
  // stands. Any other error ends the request with 422.
  if ('error' in outcome && !outcome.mayPass) refuse(422, outcome.error, outcome.message);
  // The local copy dates from before filing, so the record is fetched again to answer with its
  // current status.
  return receipts.get(context, receipt.receiptRecordId);
}

/**
 * An attached PDF wins, even over a receipt that has no verification code yet. Without one the
 * code is required, and the PDF is then built from the stored payload under the company's display
 * name.
 */
function receiptPdf(context: OneReceipt): Response {
  const { pdfFileName, verificationCode, requestPayload } = named(context);
  if (pdfFileName) return fileReply(context, pdfFileName);
  if (!verificationCode) {
    const words: Words = ['The receipt is not filed yet.', 'Risiti bado haijawasilishwa.'];
    refuse(409, 'tra_vfd_receipt_not_filed', words, { detail: say(words) });
  }
  const pdf = portalReceiptPdf(companyOf(context).displayName, verificationCode, requestPayload);
  return new Response(pdf, { headers: { 'content-type': 'application/pdf' } });
}

function monthsOfReceipts(context: MemberContext & RequestParts) {
  // Only the ids of failed receipts are sent, which is the form that the retry-queue route takes
  // as receiptIds.
  const failed = listInView(context, receipts, { submissionStatus: 'failed' });
  return {
    sums: receiptSums(context),
    failed: failed.map(({ receiptRecordId }) => receiptRecordId),
    rows: pageOfReceipts(context, { limit: context.query.limit }).rows,
  };
}

export const fiscalReceiptsArea = defineArea({
  modules: ['tra_vfd'],
  readModules: ['accounting', 'dashboard'],
  routes: [
    serve('GET /tra-vfd/receipts', (context) => {
      // The query is read in a fixed order: month sums, then any other summed value as counts by
      // status, then the joined page, then a lookup by number, and last the whole list. An earlier
      // match hides the later parameters.
      const { receiptNumber, invoiceId, summed } = context.query;
      if (summed === 'month') return monthsOfReceipts(context);
      if (summed) return { receipts: countsByStatus(context) };
      if (context.query.joined) return pageOfReceipts(context, context.query);
      // An invoiceId is compared with receiptNumber as well, since prepareReceipt stores the
      // invoice's id there when it has no reference number. The Set keeps a receipt from appearing
      // twice when both parameters hold the same value.
      const numbers = [...new Set([receiptNumber, invoiceId].filter((number) => number !== undefined))];
      if (numbers.length > 0) {
        const under = numbers.flatMap((number) => listInView(context, receipts, { receiptNumber: number }));
        return { receipts: under.toReversed().map(shown) };
      }
      const { total, portions } = portionsInView(context, receipts, {}, { descending: true });
      // The export takes the receipts as stored, before shown is applied, because the columns read
      // submissionStatus directly. The portions are passed on without being joined into one array
      // here.
      if (context.query.format === 'csv') return csvResponse(portions(), CSV_COLUMNS);
      const list = portions().map((some) => some.map(shown));
      // A list of exactly LONG_LIST receipts is still gathered and flattened into one plain
      // answer; one more switches to LongList, which is given the portions and the total.
      return total > LONG_LIST ? new LongList('receipts', list, { total }) : { receipts: [...list].flat() };
    }),

    serve('POST /tra-vfd/receipts', { body: manualReceiptInput }, (context) =>
      reply(201, shown(issueByHand(context, context.body))),
    ),

    serve(
      'PUT /tra-vfd/receipts/:receiptRecordId',
      { body: v.object({ submissionStatus: v.literal('pending') }) },
      (context) => {
        // The body schema accepts nothing but 'pending', so this route can put a receipt back in
        // the queue but never declare it filed. The body is also the patch, so a key added to the
        // schema would be written to the record.
        const { receiptRecordId, invoiceId } = unfiled(context);
        markInvoice(context, invoiceId, { fiscalizationStatus: 'prepared' });
        return shown(receipts.update(context, receiptRecordId, context.body));
      },
    ),

    serve('POST /tra-vfd/receipts/:receiptRecordId/submit', (context) => {
      const outcome = fileReceipt(context, named(context));
      // Every filing error is answered with 422 here, also one that may pass later, unlike the
      // route that issues by hand. The message is a pair of languages, which say turns into the
      // one to send.
      return 'error' in outcome ? reply(422, { ...outcome, message: say(outcome.message) }) : shown(named(context));
    }),

    serve('POST /tra-vfd/receipts/:receiptRecordId/reconcile', (context) => {
      const receipt = unfiled(context);
      // Looks for the receipt at the device instead of filing it again, which settles a case where
      // the device took it but the answer was lost. Without a code nothing is changed, and the
      // status returned is the one it had.
      const verificationCode = findAtDevice(receipt);
      if (verificationCode) confirmFiled(context, receipt, verificationCode);
      return { providerStatus: named(context).submissionStatus, sandbox: true };
    }),

    serve('POST /tra-vfd/retry-queue', { body: v.object({ receiptIds: v.array(v.string()) }) }, (context) =>
      fileEach(
        context,
        [...new Set(context.body.receiptIds)].map((id) => getInScope(context, receipts, id)),
      ),
    ),

    serve('GET /tra-vfd/receipts/:receiptRecordId/pdf', receiptPdf),

    serve(
      'POST /tra-vfd/receipts/:receiptRecordId/pdf/upload',
      { body: v.object({ pdfBase64: v.string() }) },
      (context) => {
        const { receiptRecordId, receiptNumber, pdfFileName } = named(context);
        // Buffer.from skips characters that are not base64 instead of throwing, so the PDF check
        // on the decoded bytes is what catches broken input.
        const bytes = Buffer.from(context.body.pdfBase64, 'base64');
        if (!isPdf(bytes)) refuse(415, 'tra_receipt_not_pdf', ['The file is not a PDF.', 'Faili si PDF.']);
        // The record holds one file name, so the earlier file is removed before that name is
        // overwritten; afterwards nothing here would point to it. The PDF check comes first, so a
        // wrong upload leaves the old file alone.
        if (pdfFileName) removeFile(context, pdfFileName);
        const { fileName } = storeFile(context, { name: `${receiptNumber}.pdf`, bytes });
        return shown(receipts.update(context, receiptRecordId, { pdfFileName: fileName }));
      },
    ),
  ],
});

/**
 * Preparing passes three refusals in turn: the invoice must be in force, must have something left
 * to file and must not have its receipt yet. The processor run is handed to LongAnswer as a
 * function, not as a finished result.
 */
export const fiscalisationArea = defineArea({
  modules: ['tra_vfd'],
  routes: [
    serve(
      'POST /payments/invoices/fiscalization/processor/run',
      (context) => new LongAnswer(() => runProcessor(context)),
    ),

    serve('POST /payments/invoices/:invoiceId/fiscalization/prepare', (context) => {
      const invoice = invoiceInScope(context, context.params.invoiceId);
      if (!isInForce(invoice))
        refuse(409, 'invoice_not_issued', [
          'Only an issued invoice can get a TRA receipt.',
          'Ni ankara iliyotolewa pekee inayoweza kupata risiti ya TRA.',
        ]);
      // Being in force is not enough: an invoice of 118,000 with credit notes for 118,000 leaves
      // no sale.
      if (!isSold(context, invoice))
        refuse(409, 'invoice_credited', [
          'This invoice was credited in full, so there is no sale to file.',
          'Ankara hii ilipunguzwa yote, kwa hiyo hakuna mauzo ya kuwasilisha.',
        ]);
      if (isFiscalised(invoice))
        refuse(409, 'invoice_already_fiscalized', [
          'This invoice has its receipt.',
          'Ankara hii imeshapata risiti yake.',
        ]);
      return prepareInvoice(context, invoice);
    }),
  ],
});
