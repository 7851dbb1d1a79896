/*
 * Opens a form that reports a payment to WHMCS and then attaches an optional proof to the matching
 * invoice in Accounting. The payment goes first, and only after it succeeds does `reportSent` find
 * the invoice and upload the file. The caller supplies a `Mirror`, which knows how to find that
 * invoice, what is owed on it and what to run afterwards. The gateway shown and the gateway sent
 * both pass through `gatewayOf`, so they follow the same rule.
 */
import { signal } from '@preact/signals';
import { useEffect } from 'preact/hooks';
import { today } from '#contract/calendar-day.ts';
import type { Id } from '#contract/hosting/billing.ts';
import { PAID_BY } from '#contract/payments/payment-methods.ts';
import { lang } from '#core/language.ts';
import { failureText, isNetworkFailure, succeed } from '#core/requests/request.ts';
import { companyData } from '#core/session/company-data.ts';
import { WORDS } from '#ui/common-words.ts';
import { toast } from '#ui/feedback/toast.tsx';
import { DateField } from '#ui/form/date-field.tsx';
import type { Field } from '#ui/form/field.ts';
import { FileField } from '#ui/form/files/file-field.tsx';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { MoneyField } from '#ui/form/number-field.tsx';
import { SelectField } from '#ui/form/select-field.tsx';
import { TextAreaField, TextField } from '#ui/form/text-field.tsx';
import { MAX_ATTACHMENT_BYTES, uploadAttachment } from '../document-attachments.ts';
import { humanizeApiError } from './api-error.ts';
import { BANK_TRANSFER, gatewayLabel, gatewayOptions, gateways } from './gateways.ts';

const PROOF_TYPES = ['image/jpeg', 'image/png', 'image/gif', 'image/webp', 'image/avif', 'application/pdf'];

/** By then the billing system has usually reported the payment back. */
const WEBHOOK_DELAY_MS = 3500;

/**
 * A `null` amount means the field was left blank, which the form presents as the whole balance. Of
 * `proof`, only the first file is checked and uploaded.
 */
interface TriggerValues {
  amount: number | null;
  gateway: string;
  transactionId: string;
  date: string;
  proofNote: string;
  proof: File[];
}

/**
 * Gives the reason a proof is refused, or undefined if there is none. No file at all is accepted.
 * A file whose type is empty skips the type check but not the size check, and a file of exactly
 * the maximum size passes.
 */
function proofProblem([file]: File[]): string | undefined {
  if (file?.type && !PROOF_TYPES.includes(file.type)) {
    return lang(
      `File type not allowed: ${file.type}. Use JPG, PNG, GIF, WebP, AVIF, or PDF.`,
      `Aina ya faili hairuhusiwi: ${file.type}. Tumia JPG, PNG, GIF, WebP, AVIF au PDF.`,
    );
  }
  return file && file.size > MAX_ATTACHMENT_BYTES
    ? lang('File too large (max 10 MB).', 'Faili ni kubwa mno (isizidi MB 10).')
    : undefined;
}

/** Every pasted screenshot is called image.png. */
function namedOnPaste(file: File): File {
  // A pasted `image.png` of type `image/png` becomes `pasted-` followed by the current
  // milliseconds and `.png`. The extension comes from the part of the type after the slash, or is
  // `png` if there is none. Files with a name of their own keep it.
  if (file.name && file.name !== 'image.png') return file;
  return new File([file], `pasted-${Date.now()}.${file.type.split('/')[1] ?? 'png'}`, { type: file.type });
}

/** A file that is refused does not take the place of a good one. */
function keepingGoodProof(field: Field<File[]>): Field<File[]> {
  // Wraps the field with accessors rather than copying it, so reads and writes still reach the
  // form's own field.
  return {
    name: field.name,
    get value() {
      return field.value;
    },
    set value(files) {
      const problem = proofProblem(files);
      // A bad file is turned away with a toast only when a good one is already there. Otherwise it
      // is stored, so that its problem shows at the field and validation stops the form. An empty
      // list has no problem, so removing the proof works.
      if (problem && field.value.length > 0 && !proofProblem(field.value)) toast(problem, 'error');
      else field.value = files;
    },
    get error() {
      return field.error;
    },
  };
}

function ProofField(props: { field: Field<File[]> }) {
  const field = keepingGoodProof(props.field);
  // Listening on the whole document lets a paste count wherever the focus is. The cleanup has to
  // remove the same function, or pastes would still be caught after the form has gone.
  useEffect(() => {
    function takePasted(event: ClipboardEvent) {
      const file = event.clipboardData?.files[0];
      // Pasted text carries no file, so it returns before `preventDefault` and the text still
      // lands in the focused input.
      if (!file) return;
      event.preventDefault();
      field.value = [namedOnPaste(file)];
    }
    document.addEventListener('paste', takePasted);
    return () => document.removeEventListener('paste', takePasted);
  }, []);

  return (
    <FileField
      field={field}
      label={lang('Proof of payment', 'Uthibitisho wa malipo')}
      note={lang(
        'A picture or a PDF of up to 10 MB. You can also paste one.',
        'Picha au PDF ya hadi MB 10. Unaweza pia kubandika.',
      )}
      error={proofProblem(field.value)}
    />
  );
}

/** The billing system's own list, or the usual ones for someone who may not read it. */
function offeredGateways() {
  const listed = gatewayOptions();
  const usual = [
    { value: BANK_TRANSFER, label: lang(...PAID_BY.bankTransfer) },
    { value: 'mobilemoney', label: lang(...PAID_BY.mobileMoney) },
    { value: 'mailin', label: lang('Cash or cheque', 'Taslimu au hundi') },
  ];
  if (listed.length > 0) return listed;
  // While the list is loading only bank transfer is offered. The other usual ones appear once
  // loading is over and no list came.
  return gateways.state.value.status === 'loading' ? usual.slice(0, 1) : usual;
}

/**
 * Takes the chosen gateway if it is offered, then bank transfer, then the first one offered. With
 * `mobilemoney` and `mailin` listed and nothing chosen, the result is `mobilemoney`. This also
 * replaces a choice that vanished when the real list arrived.
 */
function gatewayOf(chosen: string): string {
  const slugs = offeredGateways().map(({ value }) => value);
  return [chosen, BANK_TRANSFER].find((slug) => slugs.includes(slug)) ?? slugs[0] ?? '';
}

interface Mirror {
  /** The id of the invoice in Accounting, if there is one. */
  find: () => Promise<string | undefined> | string;
  onPaid?: () => void;
  /** What is still to be paid, where it is known. */
  owed?: number | undefined;
}

/**
 * The payment has been accepted by now, so trouble with the proof ends in a toast and not in a
 * failed form, which would invite sending the payment again.
 */
async function reportSent(mirror: Mirror, proof: File | undefined, isPartPaid: boolean) {
  // The invoice is looked up only if there is a proof to attach.
  const invoiceId = proof && (await mirror.find());
  if (proof && !invoiceId) {
    return toast(
      lang(
        'The payment was recorded, but the proof was not attached: the invoice is not in Accounting yet.',
        'Malipo yamerekodiwa, lakini uthibitisho haukuambatishwa: ankara bado haipo kwenye Uhasibu.',
      ),
      'warning',
    );
  }
  const upload = proof && invoiceId ? await uploadAttachment(invoiceId, proof) : undefined;
  if (upload && !upload.ok) {
    const reason = failureText(upload, lang('Upload failed.', 'Imeshindwa kupakia.'));
    return toast(
      lang(
        `Paid trigger sent, but proof upload failed: ${reason}`,
        `Taarifa ya malipo imetumwa, lakini uthibitisho haukupakiwa: ${reason}`,
      ),
      'error',
    );
  }
  // Sentences that do not apply are `false` or undefined here and are filtered out before joining.
  const sentences = [
    lang('Paid trigger sent to WHMCS.', 'Taarifa ya malipo imetumwa WHMCS.'),
    upload && lang('Proof attached to invoice.', 'Uthibitisho umeambatishwa kwenye ankara.'),
    !isPartPaid &&
      lang(
        'The invoice will be marked paid automatically when the WHMCS webhook returns.',
        'Ankara itawekwa kuwa imelipwa WHMCS itakapojibu.',
      ),
  ];
  toast(sentences.filter(Boolean).join(' '), 'success', { duration: 6000 });
}

/** Tells the hosting billing system that one of its invoices was paid outside it. The mirror here is paid when it answers. */
export async function openWhmcsTriggerPaidModal(whmcsInvoiceId: Id, mirror: Mirror): Promise<void> {
  const isUploading = signal(false);

  async function submit({ amount, gateway, transactionId, date, proofNote, proof }: TriggerValues) {
    // Blank fields go as undefined instead of as empty text. The chosen day is sent with a fixed
    // time of noon.
    const result = await companyData.call('POST /whmcs-connector/invoices/mark-paid', {
      body: {
        whmcsInvoiceId,
        gateway: gatewayOf(gateway),
        amount: amount ?? undefined,
        transactionId: transactionId.trim() || undefined,
        date: date ? `${date} 12:00:00` : undefined,
        proofNote: proofNote.trim() || undefined,
      },
    });
    if (!result.ok)
      return isNetworkFailure(result)
        ? lang('Network error. Try again.', 'Hitilafu ya mtandao. Jaribu tena.')
        : humanizeApiError(result, lang('WHMCS rejected the request.', 'WHMCS imekataa ombi.'));
    isUploading.value = proof.length > 0;
    // With 100 owed, an amount of 40 is a part payment and 100 is not. If the sum owed is unknown,
    // `Infinity` makes every typed amount count as part, so no promise is made that the invoice
    // will be marked paid. A blank amount counts as the whole.
    await reportSent(mirror, proof[0], amount !== null && !(amount >= (mirror.owed ?? Infinity)));
    // Not awaited, so the form finishes at once and the callback runs later.
    if (mirror.onPaid) setTimeout(mirror.onPaid, WEBHOOK_DELAY_MS);
    return succeed(true);
  }

  await openFormDialog<TriggerValues, boolean>({
    id: 'whmcsTriggerPaidOverlay',
    messageId: 'wtpError',
    title: lang(`Mark WHMCS invoice ${whmcsInvoiceId} as paid`, `Weka ankara ya WHMCS ${whmcsInvoiceId} kuwa imelipwa`),
    submitLabel: lang('Send paid trigger to WHMCS', 'Tuma taarifa ya malipo WHMCS'),
    // A getter, so that the label follows `isUploading` as the work moves from sending to
    // uploading; a plain value would keep the first text.
    get busyLabel() {
      return isUploading.value
        ? lang('Uploading proof…', 'Inapakia uthibitisho…')
        : lang('Sending to WHMCS…', 'Inatuma WHMCS…');
    },
    initial: { amount: null, gateway: '', transactionId: '', date: today(), proofNote: '', proof: [] },
    // Blank is allowed, but zero or less is refused.
    validate: ({ amount, proof }) => ({
      amount:
        amount !== null &&
        amount <= 0 &&
        lang('Enter a valid amount or leave blank.', 'Weka kiasi sahihi au acha wazi.'),
      proof: proofProblem(proof),
    }),
    submit,
    body: ({ fields }) => (
      <>
        <MoneyField
          id="wtpAmount"
          field={fields.amount}
          label={WORDS.amount()}
          currency=""
          nullable
          placeholder={lang('The whole balance', 'Salio lote')}
        />
        <SelectField
          id="wtpGateway"
          value={gatewayOf(fields.gateway.value)}
          onChange={(slug) => (fields.gateway.value = slug)}
          label={gatewayLabel()}
          options={offeredGateways()}
        />
        <TextField id="wtpTransId" field={fields.transactionId} label={lang('Transaction ID', 'Namba ya muamala')} />
        <DateField id="wtpDate" field={fields.date} label={lang('Payment Date', 'Tarehe ya Malipo')} />
        <TextAreaField id="wtpProofNote" field={fields.proofNote} label={lang('Note', 'Maelezo')} rows={2} />
        <ProofField field={fields.proof} />
      </>
    ),
  });
}
