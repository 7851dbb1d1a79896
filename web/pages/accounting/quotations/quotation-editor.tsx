/*
 * Opens one shared document editor for new, changed and cloned quotations. The three exported
 * functions differ only in what they pass to `openQuotationEditor`: a `stored` document makes it
 * an update, while `initial` and `defaults` supply the starting values. The head keeps the
 * validity date in step with the quote date until the user sets it. Fields that are needed less
 * often sit under the further options.
 */
import { useRef } from 'preact/hooks';
import type { AccountingDocument } from '#contract/accounting/document.ts';
import { BASE_CURRENCY } from '#contract/money.ts';
import type { TenantSettings } from '#contract/tenants/settings.ts';
import { lang } from '#core/language.ts';
import { settingText, tenantSettings } from '#core/tenant-settings.ts';
import { DocumentCurrencyFields } from '#features/currency/document-currency-fields.tsx';
import { cleanPaymentDetails, presentPaymentDetails } from '#features/payment-details.ts';
import { WORDS } from '#ui/common-words.ts';
import { DateField } from '#ui/form/date-field.tsx';
import { TextAreaField, TextField } from '#ui/form/text-field.tsx';
import { CustomerField } from '../customers/customer-field.tsx';
import { type EditorDescription, openDocumentEditor, type SaveChoice } from '../documents/document-editor.tsx';
import { type DocumentForm, type DocumentValues, documentValues } from '../documents/document-values.ts';
import { MoreOptions, PaymentDetailsField, SalesPersonField, TermsField } from '../documents/editor-fields.tsx';
import { savedAndSent, SendOnSaveSwitch, sendsOnSave } from '../documents/send-on-save.tsx';
import { blankQuotation, copyOfQuotation, validUntil } from './quotation-values.ts';

function QuotationHead({ form: { fields }, isNew }: { form: DocumentForm; isNew: boolean }) {
  // Starts true for a new quotation or a copy and false for a stored one, whose validity must not
  // shift when its date is corrected. As a ref it keeps its value between renders and causes none.
  const followsIssueDate = useRef(isNew);

  // The field must already hold `issueDate` when this runs, or the guard returns at once. The same
  // guard protects the later call after the settings have loaded: if the user has picked another
  // date or set the validity by hand meanwhile, the late answer changes nothing.
  function moveValidity(issueDate: string) {
    if (!followsIssueDate.current || issueDate !== fields.issueDate.value) return;
    fields.dueDate.value = validUntil(issueDate, tenantSettings.data);
    // On a slow network the company's own number of days is not known yet.
    if (!tenantSettings.data) void tenantSettings.load().then((settings) => settings.ok && moveValidity(issueDate));
  }

  // Any change made in the second date field ends the following for as long as this form is open,
  // even if the quote date changes again later.
  return (
    <>
      <CustomerField fields={fields} />
      <DateField
        id="quote_issueDate"
        field={fields.issueDate}
        label={lang('Quote Date', 'Tarehe ya Nukuu')}
        required
        onChange={moveValidity}
      />
      <DateField
        id="quote_validUntil"
        field={fields.dueDate}
        label={lang('Valid Until', 'Halali Hadi')}
        min={fields.issueDate.value}
        onChange={() => (followsIssueDate.current = false)}
      />
      <TextField
        id="quote_subject"
        field={fields.subject}
        label={lang('Subject', 'Kichwa')}
        placeholder={lang('What this quotation is for', 'Nukuu hii ni ya nini')}
        wide
      />
    </>
  );
}

function QuotationNotes({ form }: { form: DocumentForm }) {
  return (
    <TextAreaField
      id="quote_notes"
      field={form.fields.notes}
      label={WORDS.notes()}
      rows={3}
      placeholder={lang('Printed on the quotation', 'Huchapishwa kwenye nukuu')}
    />
  );
}

/**
 * Starts open for a foreign currency, so that an unusual currency is not hidden from someone who
 * edits or copies the quotation.
 */
function QuotationOptions({ form }: { form: DocumentForm }) {
  return (
    <MoreOptions startsOpen={form.fields.currencyCode.value !== BASE_CURRENCY}>
      <TermsField form={form} prefix="quote" />
      <PaymentDetailsField form={form} prefix="quote" />
      <DocumentCurrencyFields prefix="quote" fields={form.fields} />
      <SalesPersonField form={form} prefix="quote" />
    </MoreOptions>
  );
}

/**
 * The return type demands at least one choice. A new quotation is saved as 'draft', while an
 * update names no status of its own, so that saving does not turn an accepted quotation back into
 * a draft.
 */
function saveChoices(stored: AccountingDocument | undefined): [...SaveChoice[], SaveChoice] {
  const save: SaveChoice = {
    label: stored ? lang('Update Quotation', 'Sasisha Nukuu') : lang('Save Quotation', 'Hifadhi Nukuu'),
    status: stored ? undefined : 'draft',
    success: ({ referenceNumber }) =>
      lang(`Quotation ${referenceNumber} saved.`, `Nukuu ${referenceNumber} imehifadhiwa.`),
  };
  // The switch is read at each call. Switched on, it adds a second choice built from the plain
  // save, so both share its label and status as their basis.
  return sendsOnSave.value ? [save, savedAndSent('quotation', save)] : [save];
}

/** Of a copy, which keeps the terms of its source. */
function copyDefaults(
  settings: TenantSettings,
  { issueDate, paymentDetails }: DocumentValues,
): Partial<DocumentValues> {
  // The validity is counted afresh from the copy's own issue date. The payment details start from
  // those of the source and are passed through the tenant's settings.
  return {
    dueDate: validUntil(issueDate, settings),
    paymentDetails: cleanPaymentDetails(presentPaymentDetails(paymentDetails, settings)),
  };
}

/**
 * Adds the company's standard terms to what a copy gets. They are kept out of `copyDefaults`
 * because there they would compete with the terms taken from the source.
 */
function tenantDefaults(settings: TenantSettings, values: DocumentValues): Partial<DocumentValues> {
  return {
    ...copyDefaults(settings, values),
    termsAndConditions: settingText(settings, 'quoteTermsAndConditions', 'quotationTermsAndConditions', 'quo-terms'),
  };
}

/**
 * A stored document keeps its own type, be it 'estimate' or 'quotation', and new ones are created
 * as 'estimate'.
 */
function openQuotationEditor(start: Pick<EditorDescription, 'stored' | 'initial' | 'defaults'>) {
  const { stored } = start;
  return openDocumentEditor({
    ...start,
    documentType: stored?.documentType ?? 'estimate',
    id: 'newQuoteModal',
    prefix: 'quote',
    title: stored ? lang('Edit Quotation', 'Hariri Nukuu') : lang('New Quotation', 'Nukuu Mpya'),
    sheet: { id: 'quoteLines', sections: true, discounts: true },
    followsCustomer: true,
    // `isNew` follows from `stored` alone, so a clone counts as new and its validity moves with
    // its date.
    Head: ({ form }) => <QuotationHead form={form} isNew={!stored} />,
    Foot: QuotationNotes,
    More: QuotationOptions,
    footerNote: <SendOnSaveSwitch prefix="quote" />,
    // Passed as a function, so that the choices can be worked out again after the send switch has
    // changed.
    saveChoices: () => saveChoices(stored),
    failure: lang('Failed to save quotation.', 'Imeshindwa kuhifadhi nukuu.'),
  });
}

export function openNewQuoteModal() {
  return openQuotationEditor({ initial: blankQuotation(), defaults: tenantDefaults });
}

/**
 * No defaults are passed, so the company's present settings do not replace the terms or dates that
 * were stored.
 */
export function editQuotation(stored: AccountingDocument) {
  return openQuotationEditor({ stored, initial: documentValues(stored) });
}

/**
 * Passes no `stored`, so saving creates a separate quotation and leaves the source as it is.
 */
export function cloneQuotation(source: AccountingDocument) {
  return openQuotationEditor({ initial: copyOfQuotation(source), defaults: copyDefaults });
}
