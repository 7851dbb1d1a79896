import type { Id } from '#contract/hosting/billing.ts';
import type { UnpaidInvoice } from '#contract/hosting/records.ts';
import { lang } from '#core/language.ts';
import { pause } from '#core/time/pause.ts';
import { forDialog } from '#ui/overlay/open-dialog.tsx';
import { act } from '../frame/act.ts';
import { connector } from '../frame/connector.ts';

const MIRROR_READS = 5;
const MIRROR_PAUSE_MS = 1200;

export function cancelInvoice(id: Id) {
  return act({
    key: `invoice:cancel:${id}`,
    ask: {
      title: lang(`Cancel invoice #${id}?`, `Ghairi ankara #${id}?`),
      message: lang(
        'WHMCS sets the invoice to Cancelled and stops chasing the customer for it.',
        'WHMCS itaghairi ankara na kuacha kumdai mteja.',
      ),
      detail: lang(
        'Nothing is refunded and the record stays in WHMCS.',
        'Hakuna kinachorejeshwa na rekodi inabaki WHMCS.',
      ),
      okText: lang('Cancel invoice', 'Ghairi ankara'),
      cancelText: lang('Keep it', 'Iache'),
      danger: true,
    },
    running: lang(`Cancelling invoice #${id} in WHMCS…`, `Inaghairi ankara #${id}…`),
    request: () => connector.call('POST /whmcs-connector/invoices/cancel', { body: { whmcsInvoiceId: id } }),
    done: ({ changed }) =>
      changed === false
        ? lang(`Invoice #${id} was already cancelled.`, `Ankara #${id} ilishaghairiwa.`)
        : lang(`Invoice #${id} cancelled.`, `Ankara #${id} imeghairiwa.`),
    failed: lang(`Could not cancel invoice #${id}`, `Imeshindwa kughairi ankara #${id}`),
  });
}

/** The mirror may be made only when the billing system reports the payment. */
async function findMirror(id: Id, readsLeft = MIRROR_READS): Promise<string | undefined> {
  const unpaid = await connector.rows('GET /whmcs-connector/invoices/unpaid', 'invoices?');
  if (!unpaid.ok) return undefined;
  const mirrorId = unpaid.data.find(
    (invoice) => String(invoice.whmcsInvoiceId) === String(id),
  )?.alreadyMirroredAsVexlaInvoiceId;
  if (mirrorId || readsLeft === 1) return mirrorId;
  await pause(MIRROR_PAUSE_MS);
  return findMirror(id, readsLeft - 1);
}

export async function openMarkPaid({ whmcsInvoiceId, alreadyMirroredAsVexlaInvoiceId, balance, total }: UnpaidInvoice) {
  const dialog = await forDialog(import('#features/hosting-billing/trigger-paid-dialog.tsx'));
  void dialog?.openWhmcsTriggerPaidModal(whmcsInvoiceId, {
    find: () => alreadyMirroredAsVexlaInvoiceId || findMirror(whmcsInvoiceId),
    owed: balance ?? total,
  });
}
