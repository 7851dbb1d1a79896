import { useSignal } from '@preact/signals';
import type { ComponentChildren, ComponentType } from 'preact';
import { useEffect, useRef } from 'preact/hooks';
import type { AccountingDocument, DocumentInput, DocumentStatus, DocumentType } from '#contract/accounting/document.ts';
import type { TenantSettings } from '#contract/tenants/settings.ts';
import { lang } from '#core/language.ts';
import { type Failure, isPassing, type Result, succeed } from '#core/requests/request.ts';
import { tenantSettings } from '#core/tenant-settings.ts';
import { rateProblem } from '#features/currency/document-currency-fields.tsx';
import { LineSheet, type SheetOptions } from '#features/line-sheet/line-sheet.tsx';
import { saveItemDescriptions } from '#features/line-sheet/save-item-descriptions.ts';
import { pricesTogether, sheetProblem, sheetTotals } from '#features/line-sheet/sheet-lines.ts';
import { SheetTotals } from '#features/line-sheet/sheet-totals.tsx';
import { Button } from '#ui/actions/button.tsx';
import { WORDS } from '#ui/common-words.ts';
import { Notice } from '#ui/feedback/notice.tsx';
import { toast } from '#ui/feedback/toast.tsx';
import { type EditedRecord, editedRecord } from '#ui/form/edited-record.ts';
import { FormDialog } from '#ui/form/form-dialog.tsx';
import type { SubmitOutcome } from '#ui/form/form-save.ts';
import { useForm } from '#ui/form/use-form.ts';
import { openDialog } from '#ui/overlay/open-dialog.tsx';
import { isLowWindow } from '#ui/theme/phone-layout.ts';
import { isPattern, refusePattern } from '../recurring/running-schedules.ts';
import { saveDocument, updateDocument } from './document-changes.ts';
import { documentWithId, fetchDocument } from './document-requests.ts';
import {
  type DocumentForm,
  documentInputOf,
  type DocumentValues,
  documentValues,
  withoutFormerParty,
} from './document-values.ts';
import { UntaxedLines } from './untaxed-lines.tsx';
import '#features/line-sheet/document-editor.css';
import '#features/line-sheet/document-foot.css';

type FormPart = ComponentType<{ form: DocumentForm }>;

/** One of an editor's save buttons. */
export interface SaveChoice {
  label: string;
  /** Left out, a stored document keeps its status. */
  status?: DocumentStatus;
  /** The toast, to which a `warning` is added: the document went through without what was corrected in it since. */
  success: (saved: AccountingDocument, warning?: string) => string;
  /** Runs once the editor has closed, as sending does. After a `warning`, the customer is sent nothing. */
  afterwards?: (saved: AccountingDocument, warning?: string) => unknown;
}

/** A kind of document, as far as its editor differs from the others. */
export interface EditorDescription {
  documentType: DocumentType;
  /** The dialog's id, and the start of its fields' ids: `newInvoiceModal` and `inv`. */
  id: string;
  prefix: string;
  title: string;
  /** The document being edited; none for a new one. */
  stored?: AccountingDocument | undefined;
  initial: DocumentValues;
  /** Reads the stored document as it was read for this editor; by `fetchDocument` unless given. */
  read?: (invoiceId: string) => Promise<Result<AccountingDocument>>;
  /** Adds what is edited along with the document, and stored apart from it. */
  alongWith?: (record: EditedRecord<DocumentValues>) => EditedRecord<DocumentValues>;
  /** What the company's settings fill in on a new document. They never replace what was typed or copied in. */
  defaults?: (settings: TenantSettings, values: DocumentValues) => Partial<DocumentValues>;
  sheet: SheetOptions;
  /** Catalogue lines take a wholesale customer's prices. */
  followsCustomer?: boolean;
  /** Said above everything else. */
  notice?: string;
  /** The fields above the lines, in a grid of four columns. */
  Head: FormPart;
  /** The fields beside the totals. */
  Foot?: FormPart;
  /** What follows the totals, at full width. */
  More?: FormPart;
  /** At the start of the footer, or at the end of the form while a phone's keyboard is up. */
  footerNote?: ComponentChildren;
  /** The primary one last. Called while drawing. */
  saveChoices: () => [...SaveChoice[], SaveChoice];
  /** What this kind adds to the record, or words differently. */
  record?: (values: DocumentValues) => DocumentInput;
  /** What a document takes from the one that it is newly linked to, such as its place. */
  fromLinked?: (linked: AccountingDocument) => DocumentInput;
  /** Asked before the first write: whether to save at all, or why that cannot be told for now. */
  maySave?: (record: DocumentInput) => Promise<boolean | Failure>;
  /** Writes a stored document in a way of its own. */
  save?: (record: DocumentInput) => Promise<SubmitOutcome<AccountingDocument>>;
  /** Hears of a new document as soon as it is stored. */
  onCreated?: (saved: AccountingDocument, sent: DocumentInput) => unknown;
  /** A second write that belongs to the save. If it fails the editor stays open, now on the stored document. */
  alsoSave?: (saved: AccountingDocument, values: DocumentValues) => Promise<Result>;
  /** Says that the document is in the books, while that write is refused or unanswered. */
  partlySaved?: (saved: AccountingDocument) => string;
  failure?: string;
}

function withDefaults({ stored, initial, defaults }: EditorDescription, settings: TenantSettings | undefined) {
  return stored || !settings ? initial : { ...initial, ...defaults?.(settings, initial) };
}

/** A colleague may have changed the settings since this page read them, and on a slow network they arrive late. */
function useLateDefaults(form: DocumentForm, { stored, initial, defaults }: EditorDescription) {
  useEffect(() => {
    if (stored || !defaults) return;
    const opened = new Map<string, unknown>(Object.entries(form.values));
    void tenantSettings.reload({ quietly: true }).then((settings) => {
      if (!settings.ok) return;
      const isUntouched = ([name, value]: [string, unknown]) => opened.get(name) === value;
      const current = form.values;
      const untouched = new Set(
        Object.entries(current)
          .filter(isUntouched)
          .map(([name]) => name),
      );
      const keep = (values: object) => Object.entries(values).filter(([name]) => untouched.has(name));
      const fresh = defaults(settings.data, { ...current, ...Object.fromEntries(keep(initial)) });
      form.prefill(Object.fromEntries(keep(fresh)));
    });
  }, []);
}

function Lines({ form: { fields }, kind }: { form: DocumentForm; kind: EditorDescription }) {
  const currency = { currencyCode: fields.currencyCode.value, exchangeRate: fields.exchangeRate.value };
  return (
    <LineSheet
      {...kind.sheet}
      {...currency}
      field={fields.rows}
      customerId={kind.followsCustomer ? fields.customerId.value : undefined}
    />
  );
}

function Totals({ form: { fields }, prefix }: { form: DocumentForm; prefix: string }) {
  return (
    <SheetTotals
      prefix={prefix}
      totals={sheetTotals(fields.rows.value)}
      currencyCode={fields.currencyCode.value}
      exchangeRate={fields.exchangeRate.value}
    />
  );
}

/** A link that the form leaves alone may have been made since it opened, as by a colleague who invoiced the order. */
function linksToChange({ linkedDocumentId, convertedFromQuoteId }: DocumentValues, stored?: AccountingDocument) {
  const changed = (link: string, before = '') => (stored && link === before ? undefined : link);
  return {
    linkedDocumentId: changed(linkedDocumentId, stored?.linkedDocumentId),
    convertedFromQuoteId: changed(convertedFromQuoteId, stored?.convertedFromQuoteId),
  };
}

/** A linked document that was deleted meanwhile gives nothing. One that cannot be read for now stops the save. */
async function takenFromLinked(
  { stored, fromLinked }: EditorDescription,
  { linkedDocumentId }: DocumentValues,
): Promise<Result<DocumentInput>> {
  if (!fromLinked || !linkedDocumentId || linkedDocumentId === stored?.linkedDocumentId) return succeed({});
  const linked = await documentWithId(linkedDocumentId).load();
  if (!linked.ok) return isPassing(linked) ? linked : succeed({});
  return succeed(fromLinked(linked.data));
}

/** A quotation that an invoice newly names can no longer be turned into another one. */
function fulfilQuotation({ convertedFromQuoteId }: DocumentValues, before: AccountingDocument | undefined) {
  const isNew = convertedFromQuoteId !== '' && convertedFromQuoteId !== before?.convertedFromQuoteId;
  return isNew ? updateDocument(convertedFromQuoteId, { status: 'invoiced' }) : succeed({});
}

function quotationLeftText({ referenceNumber }: AccountingDocument): string {
  return lang(
    `${referenceNumber} was saved, but its quotation could not be marked as invoiced.`,
    `${referenceNumber} imehifadhiwa, lakini nukuu yake haikuwekwa kuwa ina ankara.`,
  );
}

function DocumentEditor({ kind, close }: { kind: EditorDescription; close: (saved: AccountingDocument) => void }) {
  const { Head, Foot, More } = kind;
  const copied = kind.stored && isPattern(kind.stored);
  const notice =
    kind.notice ??
    (copied &&
      lang(
        'This draft is the pattern of a recurring document. Its schedule issues the copies.',
        'Rasimu hii ni kiolezo cha hati inayojirudia. Ratiba yake hutoa nakala.',
      ));
  const choices = kind.saveChoices().filter(({ status }) => !copied || !status || status === 'draft');
  const primary = choices.at(-1);
  const stored = useRef(kind.stored);
  /** As typed when the document was first stored: the server may have given it another one, which then stays. */
  const numberSent = useRef<string>(undefined);
  const isQuotationLeft = useRef(false);
  const pressed = useRef<SaveChoice | undefined>(undefined);
  /** Said once the document itself is stored: whoever took it for unsaved would enter it twice. */
  const partlySaved = useSignal<{ text: string; again: string } | undefined>(undefined);

  function notePartlySaved(text: string | undefined) {
    const { label } = pressed.current ?? primary ?? {};
    const again = lang(`Press “${label}” again.`, `Bonyeza “${label}” tena.`);
    partlySaved.value = text ? { text, again: `${text} ${again}` } : undefined;
  }

  async function submit(values: DocumentValues) {
    const { status } = pressed.current ?? primary ?? {};
    if (kind.stored && status && status !== 'draft' && (await refusePattern(kind.stored))) return undefined;
    const taken = await takenFromLinked(kind, values);
    if (!taken.ok) return taken;
    const record = {
      ...documentInputOf(values),
      ...withoutFormerParty(kind.stored, values),
      ...linksToChange(values, kind.stored),
      documentType: kind.documentType,
      status,
      ...kind.record?.(values),
      ...taken.data,
    };
    const isRetry = stored.current !== kind.stored;
    const answer = isRetry || !kind.maySave || (await kind.maySave(record));
    if (answer !== true) return answer || undefined;
    const keepsNumber = isRetry && record.referenceNumber === numberSent.current;
    const sent = keepsNumber ? { ...record, referenceNumber: undefined } : record;
    const saved = await (kind.save?.(sent) ?? saveDocument(stored.current, sent));
    if (typeof saved !== 'object' || !saved.ok) return saved;
    if (!stored.current) kind.onCreated?.(saved.data, record);
    stored.current = saved.data;
    numberSent.current = record.referenceNumber;
    const fulfilled = await fulfilQuotation(values, kind.stored);
    if (!fulfilled.ok && isPassing(fulfilled)) {
      notePartlySaved(quotationLeftText(saved.data));
      return fulfilled;
    }
    // A quotation that was deleted meanwhile would refuse for ever, while the document itself is stored.
    isQuotationLeft.current = !fulfilled.ok;
    const also = await kind.alsoSave?.(saved.data, values);
    if (also?.ok !== false) return saved;
    notePartlySaved(kind.partlySaved?.(saved.data));
    return also;
  }

  const record = editedRecord(kind.read ?? fetchDocument, 'invoiceId', kind.stored, documentValues, pricesTogether);
  const form: DocumentForm = useForm({
    initial: withDefaults(kind, tenantSettings.data),
    record: record && (kind.alongWith?.(record) ?? record),
    validate: (values) => ({ exchangeRate: rateProblem(values), rows: sheetProblem(values.rows) }),
    submit,
    choice: pressed,
    // Read when the save has failed, and not when it starts.
    failure: {
      fallback: kind.failure,
      get opening() {
        return partlySaved.value && `${partlySaved.value.text} `;
      },
      get unreachable() {
        return partlySaved.value?.again;
      },
    },
    onSaved(saved, { rows }, warning) {
      const choice = pressed.current ?? primary;
      close(saved);
      if (isQuotationLeft.current) toast(quotationLeftText(saved), 'warning');
      else if (choice) toast(choice.success(saved, warning));
      void saveItemDescriptions(rows);
      choice?.afterwards?.(saved, warning);
    },
  });
  useLateDefaults(form, kind);

  async function saveAs(choice: SaveChoice) {
    if (form.busy.value) return;
    pressed.current = choice;
    await form.submit();
    pressed.current = undefined;
  }

  const footer = (
    <>
      {kind.footerNote && !isLowWindow.value && <div class="document-editor-note">{kind.footerNote}</div>}
      {choices.slice(0, -1).map((choice) => (
        <Button key={choice.label} onClick={() => saveAs(choice)}>
          {choice.label}
        </Button>
      ))}
    </>
  );

  return (
    <FormDialog
      id={kind.id}
      class="document-editor"
      form={form}
      title={kind.title}
      size="wide"
      columns={4}
      footer={footer}
      submitLabel={primary?.label}
      busyLabel={lang('Saving...', 'Inahifadhi...')}
      discardMessage={
        partlySaved.value && {
          title: lang('Close without finishing?', 'Funga bila kumaliza?'),
          message: partlySaved.value.again,
          okText: WORDS.close(),
        }
      }
    >
      {notice && <Notice>{notice}</Notice>}
      <Head form={form} />
      <Lines form={form} kind={kind} />
      <div class="document-foot">
        <div class="document-foot-fields">{Foot && <Foot form={form} />}</div>
        <div class="document-totals">
          <Totals form={form} prefix={kind.prefix} />
          {!kind.stored && <UntaxedLines rows={form.fields.rows.value} documentType={kind.documentType} />}
        </div>
      </div>
      {More && <More form={form} />}
      {isLowWindow.value && kind.footerNote}
    </FormDialog>
  );
}

/** The editor of every document that has priced lines. Resolves with the saved document, or with nothing when closed. */
export function openDocumentEditor(kind: EditorDescription): Promise<AccountingDocument | undefined> {
  return openDialog<AccountingDocument>((close) => <DocumentEditor kind={kind} close={close} />);
}
