/*
 * Supplies the head and the notes field of the invoice editor. Issue date, terms and due date are
 * kept in step both ways: a change to the first two fills in the due date, and a due date picked
 * by hand turns the terms into custom ones. The fields write straight into the form they are
 * given, so no values are copied back.
 */
import { useLayoutEffect, useRef } from 'preact/hooks';
import { CUSTOM_TERMS, dueDateFor, TERM_DAYS, termsText } from '#contract/accounting/payment-terms.ts';
import { lang } from '#core/language.ts';
import { DocumentCurrencyFields } from '#features/currency/document-currency-fields.tsx';
import { ProjectField } from '#features/projects/project-field.tsx';
import { WORDS } from '#ui/common-words.ts';
import { DateField } from '#ui/form/date-field.tsx';
import { SelectField } from '#ui/form/select-field.tsx';
import { TextAreaField, TextField } from '#ui/form/text-field.tsx';
import { CustomerField } from '../customers/customer-field.tsx';
import type { DocumentForm } from '../documents/document-values.ts';
import { buildTenantInvoiceReference } from './invoice-number.ts';
import { OrderReferenceField } from './order-reference-field.tsx';
import { shownTerms } from './shown-terms.ts';

function termsOptions(stored: string) {
  const options = [
    ...TERM_DAYS.map((days) => ({ value: termsText(days), label: shownTerms(termsText(days)) })),
    { value: CUSTOM_TERMS, label: shownTerms(CUSTOM_TERMS) },
  ];
  // Terms that are not among the standard options are added as they stand; otherwise the select
  // would have no option for the invoice's own value.
  return !stored || options.some(({ value }) => value === stored) ? options : [...options, stored];
}

export function InvoiceHead({ form }: { form: DocumentForm }) {
  const { fields } = form;
  const impliedDueDate = dueDateFor(fields.issueDate.value, fields.paymentTerms.value);
  // Seeded with the date implied at the first render, so opening an invoice does not count as a
  // change.
  const lastImplied = useRef(impliedDueDate);

  // Only after a change, whether by the user or by a late default: a stored due date stands as it is.
  useLayoutEffect(() => {
    // When the terms imply no date, the due date is left alone, which lets a hand-picked day
    // survive.
    if (impliedDueDate && impliedDueDate !== lastImplied.current) fields.dueDate.value = impliedDueDate;
    // Recorded even when empty, so that going from standard terms to ones without a date and back
    // again fills the due date anew.
    lastImplied.current = impliedDueDate;
  }, [impliedDueDate]);

  function keepDueDate(dueDate: string) {
    // With 30 days from 1 March the implied day is 31 March: picking 5 April switches to custom
    // terms, picking 31 March changes nothing.
    if (dueDate !== impliedDueDate) fields.paymentTerms.value = CUSTOM_TERMS;
  }

  // The number shows the preview only while the field is null or undefined, and that preview
  // follows the issue date. Once the user clears it, the empty string is kept and the placeholder
  // appears instead.
  return (
    <>
      <CustomerField fields={fields} />
      <TextField
        id="inv_refNumber"
        label={lang('Invoice #', 'Namba ya Ankara')}
        placeholder={lang('Auto-generated', 'Itatolewa yenyewe')}
        value={fields.referenceNumber.value ?? buildTenantInvoiceReference(fields.issueDate.value)}
        onChange={(typed) => (fields.referenceNumber.value = typed)}
      />
      <OrderReferenceField form={form} />
      <DateField id="inv_issueDate" field={fields.issueDate} label={lang('Issue Date', 'Tarehe ya Ankara')} required />
      <SelectField
        id="inv_terms"
        field={fields.paymentTerms}
        label={lang('Terms', 'Muda wa Malipo')}
        options={termsOptions(fields.paymentTerms.value)}
      />
      <DateField
        id="inv_dueDate"
        field={fields.dueDate}
        label={lang('Due Date', 'Tarehe ya Mwisho')}
        min={fields.issueDate.value}
        onChange={keepDueDate}
      />
      <DocumentCurrencyFields prefix="inv" fields={fields} />
      <TextField
        id="inv_subject"
        class="is-double"
        field={fields.subject}
        label={lang('Subject', 'Kichwa')}
        placeholder={lang('What this invoice is for', 'Ankara hii ni ya nini')}
      />
      <ProjectField id="inv_projectId" field={fields.projectId} />
    </>
  );
}

export function InvoiceNotes({ form }: { form: DocumentForm }) {
  return (
    <TextAreaField
      id="inv_notes"
      field={form.fields.notes}
      label={WORDS.notes()}
      rows={3}
      placeholder={lang('Printed on the invoice', 'Huchapishwa kwenye ankara')}
    />
  );
}
