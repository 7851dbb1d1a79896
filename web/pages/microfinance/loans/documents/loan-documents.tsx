/*
 * Lists the documents generated for a loan, opens one to read, copy or print, and generates new
 * ones. `viewLoanDocuments` is the way in. A row's View action fetches the stored document again
 * before showing it, while a newly generated one is shown straight from the reply to the request.
 * Both routes end in `showDocument`, and printing loads the PDF code only when the button is
 * pressed.
 */
import { Copy, Plus, Printer } from 'lucide-preact';
import type { GeneratedDocument, LoanDocumentType } from '#contract/microfinance/loans/loan-document.ts';
import { lang } from '#core/language.ts';
import { failureText } from '#core/requests/request.ts';
import { actingUserId } from '#core/session/session-store.ts';
import { Button } from '#ui/actions/button.tsx';
import { copyText } from '#ui/actions/copy-text.ts';
import { WORDS } from '#ui/common-words.ts';
import { toast } from '#ui/feedback/toast.tsx';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { SelectField } from '#ui/form/select-field.tsx';
import { Dialog } from '#ui/overlay/dialog.tsx';
import { openDialog, forDialog } from '#ui/overlay/open-dialog.tsx';
import { dateColumn, textColumn } from '#ui/table/columns.tsx';
import { RecordList } from '#ui/table/record-list.tsx';
import { vocabulary } from '#ui/vocabulary.ts';
import { errorAndReason, lendingData } from '../../lending-data.ts';
import './loan-documents.css';

/**
 * Gives the English and Swahili name for each document type. It feeds the choices in the generate
 * form, the Type column and the success message, so a new type needs its pair of names here.
 */
const documentTypes = vocabulary<LoanDocumentType>({
  loan_agreement: ['Loan Agreement', 'Mkataba wa Mkopo'],
  disbursement_voucher: ['Disbursement Voucher', 'Hati ya Utoaji'],
  payment_receipt: ['Payment Receipt', 'Risiti ya Malipo'],
  demand_letter_1: ['Demand Letter 1', 'Barua ya Madai 1'],
  demand_letter_2: ['Demand Letter 2', 'Barua ya Madai 2'],
  demand_letter_final: ['Final Demand Letter', 'Barua ya Mwisho ya Madai'],
  legal_notice: ['Legal Notice', 'Notisi ya Kisheria'],
  noc_certificate: ['NOC Certificate', 'Cheti cha NOC'],
  loan_statement: ['Loan Statement', 'Taarifa ya Mkopo'],
  guarantor_agreement: ['Guarantor Agreement', 'Mkataba wa Mdhamini'],
});

/**
 * The part that a stored document and a newly generated one have in common, which lets one dialog
 * serve both.
 */
type Shown = Pick<GeneratedDocument, 'title' | 'documentNumber' | 'content'>;

/**
 * The default only satisfies the type for documents without content: the Print button that calls
 * this is not drawn for them.
 */
async function print({ documentNumber, content = '' }: Shown) {
  const { printLetter } = await import('./print-letter.tsx');
  await printLetter(documentNumber, content);
}

function showDocument(shown: Shown): void {
  const { title, documentNumber, content } = shown;
  // Empty or absent content makes this falsy, so the dialog has no Copy or Print and its body says
  // "No content" instead.
  const buttons = content && (
    <>
      <Button icon={Copy} onClick={() => copyText(content)}>
        {lang('Copy', 'Nakili')}
      </Button>
      <Button variant="primary" icon={Printer} onClick={() => print(shown)}>
        {WORDS.print()}
      </Button>
    </>
  );
  void openDialog(() => (
    <Dialog title={`${title || lang('Document', 'Hati')} — ${documentNumber}`} size="large" footer={buttons}>
      <pre id="_mfDocResultContent" class="loan-document" tabIndex={0}>
        {content || lang('No content', 'Hakuna maudhui')}
      </pre>
    </Dialog>
  ));
}

async function viewGeneratedDoc(params: GeneratedDocument) {
  // The list row is not shown directly; its `generatedDocId` fills the path and the full document
  // is read from the server. The row can be passed whole as `params` because it carries a field of
  // that name.
  const stored = await forDialog(lendingData.call('GET /mf/loan-documents/:generatedDocId', { params, bare: true }));
  // Nothing came back to show, so this ends without a message. A reply that failed is a different
  // case and gets an error toast below.
  if (!stored) return;
  if (stored.ok) showDocument(stored.data);
  else toast(failureText(stored, errorAndReason()), 'error');
}

async function generateLoanDocument(loanId: string) {
  // The annotation keeps the field open to every document type. Without it the type would be a
  // plain `string`, which the vocabulary and the request would not accept.
  const initial: { documentType: LoanDocumentType } = { documentType: 'loan_statement' };
  const generated = await openFormDialog({
    title: lang('Generate Loan Document', 'Tengeneza Hati ya Mkopo'),
    size: 'small',
    submitLabel: lang('Generate', 'Tengeneza'),
    initial,
    // Only the type comes from the form. The loan is fixed by the caller, and the acting user is
    // read at the moment of submitting, not when the dialog opens.
    submit: ({ documentType }) =>
      lendingData.call('POST /mf/loan-documents/generate', {
        body: { loanId, documentType, generatedByUserId: actingUserId() },
      }),
    failure: errorAndReason(),
    // A document without a title goes by the name of its type, for example "Document generated:
    // Loan Statement — " and then its number.
    success: ({ title, documentType, documentNumber }) =>
      `${lang('Document generated', 'Hati imetengenezwa')}: ${title || documentTypes.label(documentType)} — ${documentNumber}`,
    body: ({ fields }) => (
      <SelectField
        label={lang('Document Type', 'Aina ya Hati')}
        field={fields.documentType}
        options={documentTypes.options()}
      />
    ),
  });
  // `generated` can be undefined, and a document can come back without content. In both cases no
  // second dialog opens; for the latter the toast is the only sign that it was made.
  if (generated?.content) showDocument(generated);
}

function LoanDocuments({ loanId }: { loanId: string }) {
  // The query limits the list to this loan. Its rows supply the columns and the id for View; the
  // text itself is read in `viewGeneratedDoc`.
  const documents = lendingData.useList('GET /mf/loan-documents', 'documents?', { query: { loanId }, bare: true });
  const generate = (
    <Button variant="primary" icon={Plus} onClick={() => void generateLoanDocument(loanId)}>
      {lang('Generate document', 'Tengeneza hati')}
    </Button>
  );
  return (
    <Dialog title={lang('Loan Documents', 'Nyaraka za Mkopo')} size="large" footer={generate}>
      <RecordList<GeneratedDocument>
        source={documents}
        rowKey={({ generatedDocId }) => generatedDocId}
        search={false}
        paged={false}
        columns={[
          textColumn(lang('Doc #', 'Hati #'), (one) => one.documentNumber, { strong: true, nowrap: true }),
          textColumn(WORDS.type(), (one) => documentTypes.label(one.documentType)),
          textColumn(lang('Title', 'Kichwa'), (one) => one.title, { phone: 'hidden' }),
          dateColumn(lang('Generated', 'Imetengenezwa'), (one) => one.generatedAt ?? one.createdAt),
        ]}
        rowActions={(one) => [{ label: WORDS.view(), run: () => viewGeneratedDoc(one) }]}
        empty={lang('No documents yet.', 'Bado hakuna nyaraka.')}
        emptyAction={false}
      />
    </Dialog>
  );
}

export function viewLoanDocuments(loanId: string): void {
  void openDialog(() => <LoanDocuments loanId={loanId} />);
}
