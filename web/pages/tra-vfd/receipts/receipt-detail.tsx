/*
 * Shows a fiscal receipt in one of two dialogs: a small one with only the verification facts, and
 * a full one with sums, notices, the PDF download and a place to attach a PDF. The full one needs
 * both the list row and the record. The row gives the status, the amounts and the customer, while
 * the record gives the codes and is what the file functions work on. Rows of facts that do not
 * apply are passed as empty values instead of being cut from the lists.
 */
import { Download } from 'lucide-preact';
import { shownTotals } from '#contract/accounting/shown-sums.ts';
import type { FiscalReceipt } from '#contract/fiscal/receipt.ts';
import { BASE_CURRENCY } from '#contract/money.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { safeWebUrl } from '#core/outside-text/safe-url.ts';
import { formatDateTime } from '#core/time/dates.ts';
import { Button } from '#ui/actions/button.tsx';
import { WORDS } from '#ui/common-words.ts';
import { Badge } from '#ui/display/badge.tsx';
import { Facts } from '#ui/display/facts.tsx';
import { Notice } from '#ui/feedback/notice.tsx';
import { DropZone } from '#ui/form/files/drop-zone.tsx';
import { CancelButton, Dialog } from '#ui/overlay/dialog.tsx';
import { openDialog } from '#ui/overlay/open-dialog.tsx';
import { downloadTraReceiptPdf, uploadTraReceiptPdf } from './receipt-files.ts';
import { receiptLook } from './receipt-look.ts';
import type { ReceiptRow } from './receipt-rows.ts';

function verificationFacts({ verificationCode, rctVnum, verificationUrl }: FiscalReceipt) {
  // The second code is used when the first is missing or empty.
  const code = verificationCode || rctVnum;
  // The address comes with the record, so a link is made only from what safeWebUrl gives back.
  const address = safeWebUrl(verificationUrl);
  const link = address && (
    <a href={address} target="_blank" rel="noopener noreferrer">
      {lang('Verify at TRA', 'Thibitisha TRA')}
    </a>
  );
  // The code keeps its row even without a value, while the link loses its whole row.
  return [
    { label: lang('Verification code', 'Namba ya uthibitisho'), value: code && <code>{code}</code> },
    link && { label: lang('Verification link', 'Kiungo cha uthibitisho'), value: link },
  ];
}

/**
 * Needs the record alone, so it can also be opened from an invoice, where no list row is at hand.
 */
export function showVerificationDetails(record: FiscalReceipt) {
  return openDialog(() => (
    <Dialog
      size="small"
      title={lang('Receipt Verification', 'Uthibitisho wa Risiti')}
      description={record.receiptNumber}
    >
      <Facts layout="rows" facts={verificationFacts(record)} />
    </Dialog>
  ));
}

/** Shown so that they add up. */
function sumFacts({ currencyCode, net, total, otherTax = 0 }: NonNullable<ReceiptRow['amounts']>) {
  // The tax passed in is all that lies between net and total, other taxes included. With a net of
  // 1000, a total of 1200 and other taxes of 20 it is 200, which is then shown as 180 of VAT and
  // 20 of other taxes.
  const shown = shownTotals({ subtotalAmount: net, taxAmount: total - net, totalAmount: total }, currencyCode);
  // Rounded before it is taken from the VAT, so the amount subtracted is the amount shown and the
  // rows still add up to the total. Other currencies keep their fractions.
  const other = currencyCode === BASE_CURRENCY ? Math.round(otherTax) : otherTax;
  const money = (amount: number) => formatMoney(amount, currencyCode);
  return [
    { label: lang('Net', 'Kabla ya VAT'), value: money(shown.subtotalAmount) },
    { label: 'VAT', value: money(shown.taxAmount - other) },
    other > 0 && { label: lang('Other taxes', 'Kodi nyingine'), value: money(other) },
    { label: WORDS.total(), value: money(shown.totalAmount), strong: true },
  ];
}

function ReceiptDetail({ row, record, close }: { row: ReceiptRow; record: FiscalReceipt; close: () => void }) {
  const { amounts } = row;
  const look = receiptLook(row.status);
  // Governs both the download button and the sandbox notice, so a record that is not completed
  // gets neither.
  const isFiled = row.status === 'completed';

  // Uses the first file and ignores the rest, and an empty list does nothing. The dialog closes
  // only after a successful upload, so after a failure the user can try again from the same place.
  async function attach([file]: File[]) {
    if (file && (await uploadTraReceiptPdf(record, file))) close();
  }

  // The notice about a changed invoice tests for undefined, because an invoice that now comes to 0
  // must be reported too. The sums further down stay those of the filed receipt.
  return (
    <Dialog
      id="receiptDetailOverlay"
      title={lang('Fiscal Receipt', 'Risiti ya Kodi')}
      description={row.reference}
      actions={<Badge tone={look.tone}>{look.label}</Badge>}
      footer={
        <>
          <CancelButton>{WORDS.close()}</CancelButton>
          <Button variant="primary" icon={Download} disabled={!isFiled} onClick={() => downloadTraReceiptPdf(record)}>
            {lang('Download TRA PDF', 'Pakua PDF ya TRA')}
          </Button>
        </>
      }
    >
      {record.lastError && <Notice tone="warning">{record.lastError}</Notice>}
      {record.sandbox && isFiled && (
        <Notice>
          {lang(
            'Filed with a sandbox device. TRA has not seen it.',
            'Imetolewa na kifaa cha majaribio. TRA haijaiona.',
          )}
        </Notice>
      )}
      {row.changedTo !== undefined && (
        <Notice tone="warning">
          {lang(
            `The invoice was changed after this was filed, and now comes to ${formatMoney(row.changedTo)}. TRA has the sums below.`,
            `Ankara ilibadilishwa baada ya kuwasilishwa, na sasa ni ${formatMoney(row.changedTo)}. TRA ina kiasi kilicho hapa chini.`,
          )}
        </Notice>
      )}
      <Facts
        facts={[
          ...verificationFacts(record),
          { label: WORDS.date(), value: formatDateTime(row.when) },
          { label: WORDS.customer(), value: row.customer },
          { label: lang('Customer TIN', 'TIN ya mteja'), value: record.requestPayload?.customerTin },
        ]}
      />
      {amounts && <Facts layout="rows" facts={sumFacts(amounts)} />}
      <DropZone
        accept=".pdf,application/pdf"
        title={lang('Attach the official PDF', 'Ambatisha PDF rasmi')}
        note={lang("It replaces the portal's copy.", 'Itachukua nafasi ya nakala ya portal ya TRA.')}
        onFiles={(files) => void attach(files)}
      />
    </Dialog>
  );
}

/**
 * The close function is handed on so that the dialog can shut itself once a PDF has been attached.
 */
export function openReceiptDetail(row: ReceiptRow, record: FiscalReceipt) {
  return openDialog((close) => <ReceiptDetail row={row} record={record} close={close} />);
}
