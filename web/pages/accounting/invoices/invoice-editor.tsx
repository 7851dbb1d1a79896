/*
 * Describes the invoice to the shared document editor: its starting values, company defaults,
 * fields, save choices and numbering. New invoices and edits both pass through `invoiceEditor`,
 * and the presence of `stored` decides between them. For a new invoice the number is settled at
 * saving, and the company's counter is moved on only after the invoice exists, using the number it
 * was really stored under.
 */
import type { AccountingDocument, DocumentInput } from '#contract/accounting/document.ts';
import { dueDateFor, termsDays, termsText } from '#contract/accounting/payment-terms.ts';
import type { TenantSettings } from '#contract/tenants/settings.ts';
import { lang } from '#core/language.ts';
import { settingText } from '#core/tenant-settings.ts';
import { cleanPaymentDetails, presentPaymentDetails } from '#features/payment-details.ts';
import { Attachments } from '../attachments/attachments.tsx';
import { type EditorDescription, openDocumentEditor, type SaveChoice } from '../documents/document-editor.tsx';
import { type DocumentValues, documentValues } from '../documents/document-values.ts';
import { MoreOptions, PaymentDetailsField, SalesPersonField, TermsField } from '../documents/editor-fields.tsx';
import { savedAndSent, SendOnSaveSwitch, sendsOnSave } from '../documents/send-on-save.tsx';
import { InvoiceHead, InvoiceNotes } from './invoice-fields.tsx';
import { buildTenantInvoiceReference, followStoredReference } from './invoice-number.ts';
import { LegalFeeNotice } from './legal-fee-notice.tsx';
import { withPaymentCorrected } from './payment-correction.ts';

function tenantDefaults(settings: TenantSettings, values: DocumentValues): Partial<DocumentValues> {
  // Terms that cannot be read as days give no number, and the line below then falls back to 0.
  const days = termsDays(
    settingText(settings, 'invoicePaymentTerms', 'invoiceDefaultPaymentTerms', 'inv-payment-terms'),
  );
  const paymentTerms = termsText(days ?? 0);
  // A blank invoice starts with the terms for 0 days, so any other value counts as chosen and is
  // kept together with its due date. With a company default of 30 days, an untouched invoice dated
  // 1 March becomes due on 31 March.
  const hasOwnTerms = values.paymentTerms !== termsText(0);
  return {
    ...(!hasOwnTerms && { paymentTerms, dueDate: dueDateFor(values.issueDate, paymentTerms) ?? '' }),
    notes: values.notes || settingText(settings, 'invoiceDefaultNotes', 'inv-default-notes'),
    paymentDetails: cleanPaymentDetails(presentPaymentDetails(values.paymentDetails, settings)),
  };
}

function blankInvoice(start: Partial<DocumentValues>): DocumentValues {
  const values = documentValues();
  // `start` is spread last so that its values win over the blank ones, including terms and due
  // date.
  return { ...values, paymentTerms: termsText(0), dueDate: values.issueDate, ...start };
}

/**
 * The last choice is the main one, and the return type guarantees that it exists. A new invoice or
 * a draft offers "Save as Draft" before it; an issued invoice offers the main choice alone, so it
 * cannot be turned back into a draft here.
 */
function saveChoices(stored: AccountingDocument | undefined): [...SaveChoice[], SaveChoice] {
  const isDraft = !stored || stored.status === 'draft';
  // Saving a new invoice or a draft this way issues it as `sent`. For an issued invoice no status
  // is named, so a paid one is not asked to become `sent` again.
  const issue: SaveChoice = {
    label: isDraft ? lang('Save Invoice', 'Hifadhi Ankara') : lang('Update Invoice', 'Sasisha Ankara'),
    status: isDraft ? 'sent' : undefined,
    success: ({ referenceNumber }) =>
      lang(`Invoice ${referenceNumber} saved.`, `Ankara ${referenceNumber} imehifadhiwa.`),
  };
  const draft: SaveChoice = {
    label: lang('Save as Draft', 'Hifadhi kama Rasimu'),
    status: 'draft',
    success: ({ referenceNumber }) =>
      lang(`Invoice ${referenceNumber} saved as a draft.`, `Ankara ${referenceNumber} imehifadhiwa kama rasimu.`),
  };
  const main = sendsOnSave.value ? savedAndSent('invoice', issue) : issue;
  return isDraft ? [draft, main] : [main];
}

function generatedReference({ referenceNumber, issueDate }: DocumentValues): DocumentInput {
  const preview = buildTenantInvoiceReference(issueDate);
  // A number counts as typed only if it is not blank and differs from the preview. With a preview
  // of INV-7, an untouched field or a typed INV-7 is treated as generated, while A-12 is left as
  // typed.
  const isTyped = Boolean(referenceNumber?.trim()) && referenceNumber !== preview;
  return isTyped ? {} : { referenceNumber: preview || undefined, referenceGenerated: true };
}

/** The invoice as a kind of document. The editor of a recurring invoice builds on it. */
export function invoiceEditor(stored?: AccountingDocument, start: Partial<DocumentValues> = {}): EditorDescription {
  return {
    documentType: 'invoice',
    id: 'newInvoiceModal',
    prefix: 'inv',
    title: stored ? lang('Edit Invoice', 'Hariri Ankara') : lang('New Invoice', 'Ankara Mpya'),
    stored,
    initial: stored ? { ...documentValues(stored), ...start } : blankInvoice(start),
    defaults: tenantDefaults,
    sheet: { id: 'invoiceLines', sections: true, discounts: true },
    followsCustomer: true,
    Head: ({ form }) => (
      <>
        <InvoiceHead form={form} />
        {!stored && <LegalFeeNotice form={form} />}
      </>
    ),
    Foot: InvoiceNotes,
    More: ({ form }) => (
      <MoreOptions>
        <TermsField form={form} prefix="inv" />
        <PaymentDetailsField form={form} prefix="inv" />
        <SalesPersonField form={form} prefix="inv" />
        <Attachments invoiceId={stored?.invoiceId} />
      </MoreOptions>
    ),
    footerNote: <SendOnSaveSwitch prefix="inv" />,
    // A function, so the choices are worked out afresh on each call and can follow the
    // send-on-save switch.
    saveChoices: () => saveChoices(stored),
    // An invoice that already exists keeps its number: nothing about the reference is added when
    // it is edited.
    record: (values) => (stored ? {} : generatedReference(values)),
    // A number typed by the user does not move the counter.
    onCreated: (saved, { referenceGenerated }) => referenceGenerated && followStoredReference(saved),
    failure: lang('Failed to save invoice.', 'Imeshindwa kuhifadhi ankara.'),
  };
}

/** `start` fills the new invoice, as converting a quotation does; the company's defaults never replace it. */
export function openNewInvoiceModal(start?: Partial<DocumentValues>): Promise<AccountingDocument | undefined> {
  return openDocumentEditor(invoiceEditor(undefined, start));
}

/**
 * The same editor as for a new invoice, wrapped by `withPaymentCorrected`, which needs the invoice
 * as it was before the edit.
 */
export function editInvoice(invoice: AccountingDocument): Promise<AccountingDocument | undefined> {
  return openDocumentEditor(withPaymentCorrected(invoiceEditor(invoice), invoice));
}
