import type { ListedOrBare, OfTenant, PageFacts, PageQuery, PerBranch } from '../requests.ts';
import type { DeviceProfile, FiscalProvider, NewProfile, ProfileChanges, TinCheck } from './device.ts';
import type { FiscalReceipt, JoinedReceipt, ManualReceiptInput, ReceiptSum } from './receipt.ts';

/** What a run over several receipts did. Production: `failed` is our own, so that no refusal passes for a success. */
export interface FilingRun {
  processed?: number;
  failed?: number;
}

interface ReceiptReply extends PageFacts {
  receipts?: FiscalReceipt[];
  items?: FiscalReceipt[];
  rows?: JoinedReceipt[];
  sums?: ReceiptSum[];
  failed?: string[];
}

declare module '#contract/requests.ts' {
  interface Requests {
    /**
     * Production: our own server can pick the receipts under an invoice's number or id, and with `summed` sends one for
     * each status, with their `count`. `joined` gives pages of `rows`, newest first: each receipt with its invoice and
     * its task, then the tasks that have none. With `summed=month` come the `sums` of all of them, the ids of those that
     * `failed`, and the newest `rows`.
     */
    'GET /tra-vfd/receipts': {
      query: OfTenant &
        PerBranch &
        PageQuery & {
          format?: 'csv';
          receiptNumber?: string;
          invoiceId?: string;
          summed?: 1 | 'month';
          joined?: 1;
          status?: string | undefined;
        };
      reply: ReceiptReply | FiscalReceipt[];
    };
    /** Issues a receipt by hand. */
    'POST /tra-vfd/receipts': { body: OfTenant & ManualReceiptInput; reply: FiscalReceipt; own: true };
    'PUT /tra-vfd/receipts/:receiptRecordId': { body: { submissionStatus: 'pending' } };
    'POST /tra-vfd/receipts/:receiptRecordId/submit': { reply: FiscalReceipt };
    'POST /tra-vfd/receipts/:receiptRecordId/reconcile': { body: OfTenant; reply: { providerStatus?: string } };
    'GET /tra-vfd/receipts/:receiptRecordId/pdf': { query: Partial<OfTenant>; reply: Blob };
    'POST /tra-vfd/receipts/:receiptRecordId/pdf/upload': { body: { pdfBase64: string } };
    'POST /tra-vfd/retry-queue': { body: OfTenant & { receiptIds: string[] }; reply: FilingRun };

    /**
     * Production: our own server leaves out invoices that were imported from earlier books or credited in full, and files
     * one that was credited in part at what is left of it, lines and totals alike.
     */
    'POST /payments/invoices/fiscalization/processor/run': { body: OfTenant; reply: FilingRun };
    /**
     * Prepares the receipt of one invoice, or asks a person for it where no device is connected. Production: our own server
     * refuses one that was credited in full.
     */
    'POST /payments/invoices/:invoiceId/fiscalization/prepare': { reply: { prepared: boolean }; own: true };

    'GET /tra-vfd/providers': { reply: { providers?: FiscalProvider[] } };
    'GET /tra-vfd/profiles': { query: OfTenant; reply: ListedOrBare<'profiles', DeviceProfile> };
    'POST /tra-vfd/profiles': { body: OfTenant & NewProfile; reply: DeviceProfile; own: true };
    'GET /tra-vfd/profiles/:profileId': { reply: DeviceProfile };
    'PUT /tra-vfd/profiles/:profileId': { body: ProfileChanges; reply: DeviceProfile; own: true };
    'DELETE /tra-vfd/profiles/:profileId': {};
    'POST /tra-vfd/profiles/:profileId/register': {};
    'POST /tra-vfd/zreport': {
      body: OfTenant & { profileId: string };
      reply: { ackCode?: string | number; znumber?: string | number };
    };
    'POST /tra-vfd/totalvfd/verify-tin': { body: OfTenant & { profileId: string; tin: string }; reply: TinCheck };
  }
}
