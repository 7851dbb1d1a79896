/*
 * Imports people from a spreadsheet through a form dialog, either as contacts or as leads. A
 * chosen file is parsed once and kept as a form value; `rowsToContacts` then turns its rows into
 * people for the current type, with a list of issues for rows it could not use. Submitting sends
 * the people in portions, and the counts that come back become a toast and a call to `onDone`.
 * Loading the module also publishes the dialog and several phone and SMS helpers as one global
 * object.
 */
import { useMemo } from 'preact/hooks';
import type { ImportCounts } from '#contract/crm/contact.ts';
import { countSmsChannels, formatPhone, isInternationalPhone, normalizePhone } from '#contract/phone-number.ts';
import { counted } from '#contract/wording.ts';
import { formatFileSize } from '#core/files/file-size.ts';
import { lang } from '#core/language.ts';
import { fail, failureText, type Result } from '#core/requests/request.ts';
import { companyData } from '#core/session/company-data.ts';
import { actor } from '#core/session/session-store.ts';
import { channelSendLine, gatewayBalanceParts, twilioConnected } from '#core/sms-routes.ts';
import { WORDS } from '#ui/common-words.ts';
import { Notice } from '#ui/feedback/notice.tsx';
import { Progress } from '#ui/feedback/progress.tsx';
import { toast } from '#ui/feedback/toast.tsx';
import { FormDialog } from '#ui/form/form-dialog.tsx';
import { SelectField } from '#ui/form/select-field.tsx';
import { TextField } from '#ui/form/text-field.tsx';
import { useForm } from '#ui/form/use-form.ts';
import { openDialog } from '#ui/overlay/open-dialog.tsx';
import { Segmented } from '#ui/screen/tabs.tsx';
import { groupOptions } from '../contact-directory/contact-groups.ts';
import { ImportFileZone } from '../data-import/import-file-zone.tsx';
import type { ParsedFile } from '../data-import/import-spec.ts';
import { parseFile } from '../data-import/parse-file.ts';
import { isWorkbookName } from '../data-import/read-table.ts';
import { ImportProgress, sendInPortions } from '../data-import/send-in-portions.tsx';
import { TemplateButtons } from '../data-import/template-buttons.tsx';
import { contactTemplate } from './contact-templates.ts';
import { PeoplePreview } from './people-preview.tsx';
import {
  PEOPLE_HEADINGS,
  rowsToContacts,
  type ImportedPerson,
  type ReadPeople,
  type RecordType,
} from './rows-to-contacts.ts';

interface ContactImportOptions {
  title: string;
  subtitle?: string;
  /**
   * Preselects the type; without it the dialog starts with contacts.
   */
  recordType?: RecordType;
  allowTypeSwitch?: boolean;
  /** The origin written on the records. */
  source?: string;
  /**
   * Called after the dialog has closed, also when nothing was imported. The type is the one that
   * was sent, which may differ from `recordType` after a switch.
   */
  onDone?: (counts: ImportCounts, recordType: RecordType) => void;
}

interface Destination {
  /**
   * Empty means no group, and is sent as `undefined`. It plays no part for leads.
   */
  groupId: string;
  source: string;
}

interface ImportValues extends Destination {
  type: RecordType;
  /**
   * A `file` without `parsed` is still being read.
   */
  reading?: { file: File; parsed?: Result<ParsedFile> };
}

/**
 * Gives `undefined` while there is no file, while it is being read and after a failed read, so a
 * defined result always comes from a file that parsed.
 */
const peopleIn = (parsed: Result<ParsedFile> | undefined, type: RecordType) =>
  parsed?.ok ? rowsToContacts(parsed.data, type) : undefined;

async function readPeopleFile(file: File): Promise<Result<ParsedFile>> {
  // Either the name or the type is enough, so a CSV file without its usual ending is still
  // accepted if the browser reports `text/csv`.
  const isSupported = isWorkbookName(file.name) || /\.(csv|txt)$/i.test(file.name) || file.type === 'text/csv';
  if (isSupported) return parseFile(file, PEOPLE_HEADINGS, ['Leads', 'Contacts']);
  return fail(lang('Unsupported file type. Use .csv or .xlsx.', 'Aina ya faili haikubaliki. Tumia .csv au .xlsx.'));
}

/**
 * Contacts share one source and one group for the whole portion. Leads carry a source each: the
 * row's own wins, and `source` fills in where the row has none.
 */
function send(type: RecordType, people: ImportedPerson[], { groupId, source }: Destination) {
  return sendInPortions(people, (portion) => {
    if (type === 'contact') {
      const contacts = portion.map(({ person }) => person);
      return companyData.call('POST /crm/contacts/import', {
        body: { source, groupId: groupId || undefined, contacts },
      });
    }
    // `person` is spread first, so the source and status read beside it replace fields of the same
    // name.
    const leads = portion.map((lead) => ({ ...lead.person, source: lead.source ?? source, status: lead.status }));
    return companyData.call('POST /crm/leads/import', {
      body: { createdByUserId: actor.value?.userId ?? 'system', leads },
    });
  });
}

/**
 * A failed read gives its own text. One usable person is enough for no problem at all, since the
 * preview is handed the issues of the other rows. With nobody usable, the first ten issues are
 * joined, as in `Row 2: … • Row 5: …`. No people and no issues give an empty string, which shows
 * no notice.
 */
function fileProblem(parsed: Result<ParsedFile> | undefined, read: ReadPeople | undefined): string | undefined {
  if (parsed && !parsed.ok) return failureText(parsed, lang('Failed to read file.', 'Imeshindwa kusoma faili.'));
  if (!read || read.people.length > 0) return undefined;
  const lines = read.issues.slice(0, 10).map(({ row, message }) => `${lang('Row', 'Mstari')} ${row}: ${message}`);
  return lines.join(' • ');
}

/**
 * The subtitle is a default that `options.subtitle` overrides; the hint stands where the file name
 * goes once a file is chosen.
 */
function wordingFor(type: RecordType) {
  if (type === 'lead') {
    return {
      subtitle: lang(
        'Prospects go to the pipeline — upload an Excel/CSV file',
        'Wateja watarajiwa huingia kwenye mauzo — pakia faili la Excel/CSV',
      ),
      hint: lang(
        'The Leads template has Source and Stage columns so imported prospects land in the right pipeline column.',
        'Kiolezo kina safu za Source na Stage ili kila mteja mtarajiwa aingie kwenye hatua sahihi.',
      ),
    };
  }
  return {
    subtitle: lang(
      'Address book — upload an Excel/CSV file or a Google Contacts export',
      'Kitabu cha anwani — pakia faili la Excel/CSV au kutoka Google Contacts',
    ),
    hint: lang(
      'Or upload a Google Contacts export directly — multiple numbers/emails are handled.',
      'Au pakia moja kwa moja faili kutoka Google Contacts — namba na barua pepe nyingi zinakubalika.',
    ),
  };
}

function ContactImportSheet({
  source = 'csv_import',
  close,
  ...options
}: ContactImportOptions & { close: () => void }) {
  const form = useForm<ImportValues, ImportCounts>({
    // The file is a value too: another one is another import, never a repeat of the last.
    initial: { type: options.recordType ?? 'contact', groupId: '', source: '' },
    // The people are worked out again from the values being sent, not taken from the rendered
    // `read`. A source typed for leads counts unless it is blank; contacts always use the `source`
    // option, because their form has no such field.
    submit: ({ type: sentType, reading: sent, ...values }) =>
      send(sentType, peopleIn(sent?.parsed, sentType)?.people ?? [], {
        ...values,
        source: (sentType === 'lead' && values.source.trim()) || source,
      }),
    failure: lang('The import failed.', 'Imeshindwa kuingiza.'),
    // Rows left out come from two places: those the server did not take and those that never left
    // the browser. With 8 imported, 2 skipped by the server and 3 rows with issues, the toast says
    // 8 imported, 5 skipped. `failed` is added only when `skipped` is 0 or missing.
    onSaved(counts, { type: sentType, reading: sent }) {
      const refused = counts.skipped ? 0 : (counts.failed ?? 0);
      const left = refused + (peopleIn(sent?.parsed, sentType)?.issues.length ?? 0);
      const known = counts.skipped ?? 0;
      // Closing comes first, so the toast and whatever `onDone` opens do not appear under this
      // dialog.
      close();
      if (counts.imported > 0)
        toast(
          lang(
            `${counts.imported} imported, ${known + left} skipped.`,
            `${counts.imported} zimeingizwa, ${known + left} zimerukwa.`,
          ),
        );
      else
        toast(
          lang(
            `Nothing imported: ${known} already there, ${counted(left, 'row')} that cannot be imported.`,
            `Hakuna kilichoingizwa: ${known} zipo tayari, mistari ${left} haiwezi kuingizwa.`,
          ),
          'warning',
        );
      options.onDone?.(counts, sentType);
    },
  });
  const { type, reading } = form.values;
  const { file, parsed } = reading ?? {};
  // Switching the type reads the same parsed rows in the other shape, without parsing the file
  // again. The memo spares that work on renders caused by other fields.
  const read = useMemo(() => peopleIn(parsed, type), [parsed, type]);

  async function choose(next: File) {
    // Setting the file without `parsed` discards the previous result, which brings up the progress
    // bar and disables the submit button.
    form.set({ reading: { file: next } });
    const result = await readPeopleFile(next);
    // If another file was chosen during the wait, this result belongs to the earlier one and is
    // dropped.
    if (form.values.reading?.file === next) form.set({ reading: { file: next, parsed: result } });
  }

  const { subtitle, hint } = wordingFor(type);
  // An empty string counts as no problem below, so the preview is still drawn.
  const problem = fileProblem(parsed, read);
  return (
    <FormDialog
      form={form}
      size="large"
      title={options.title}
      description={options.subtitle ?? subtitle}
      submitLabel={WORDS.import()}
      busyLabel={lang('Importing…', 'Inaingiza…')}
      submitDisabled={!read?.people.length}
    >
      {options.allowTypeSwitch && (
        <div>
          <Segmented<RecordType>
            label={lang('Import as', 'Ingiza kama')}
            options={[
              { value: 'contact', label: lang('Contacts', 'Anwani'), disabled: form.busy.value },
              { value: 'lead', label: lang('Leads', 'Wateja watarajiwa'), disabled: form.busy.value },
            ]}
            value={type}
            onChange={(next) => form.set({ type: next })}
          />
        </div>
      )}
      <ImportFileZone large={!file} disabled={form.busy.value} onFile={choose} />
      {!read && <TemplateButtons template={contactTemplate(type)} />}
      <p class="muted">{file ? `${file.name} (${formatFileSize(file.size)})` : hint}</p>
      {file && !parsed && <Progress label={lang(`Reading ${file.name}…`, `Inasoma ${file.name}…`)} />}
      {problem && <Notice tone="danger">{problem}</Notice>}
      {type === 'contact' ? (
        <SelectField
          field={form.fields.groupId}
          label={lang('Add to group', 'Weka kwenye kundi')}
          options={groupOptions(lang('No group', 'Bila kundi'))}
        />
      ) : (
        <TextField
          field={form.fields.source}
          label={lang('Source', 'Chanzo')}
          hint={lang('For rows that name none.', 'Kwa mistari isiyotaja chanzo.')}
        />
      )}
      <ImportProgress />
      {read && !problem && <PeoplePreview {...read} type={type} />}
    </FormDialog>
  );
}

/** Loads people from a spreadsheet into the address book, or into the pipeline as leads. */
export function openContactImport(options: ContactImportOptions): Promise<void> {
  // The promise carries no result; a caller that needs the counts has to pass `onDone`.
  return openDialog((close) => <ContactImportSheet {...options} close={close} />);
}

// Runs as a side effect of importing the module. Scripts that cannot import it reach these
// functions by the names used here, so renaming a key breaks them without a type error.
Object.assign(globalThis, {
  VexlaContactImport: {
    open: openContactImport,
    normalizePhone,
    formatPhone,
    isInternationalPhone,
    countSmsChannels,
    gatewayBalanceParts,
    twilioConnected,
    channelSendLine,
  },
});
