/*
 * Lists an event's SMS templates and its WhatsApp report templates, and edits their Swahili and
 * English texts. Both lists use the same dialog through editWording, and each hands it its own
 * save request, variable help and field heights. For an existing template the dialog also gets a
 * record that can read the tab again through smsTab. SMS templates can be added and deleted, while
 * report templates can be edited or reset.
 */
import { Plus } from 'lucide-preact';
import type { ReportTemplate, SmsTab, SmsTemplate, Wording } from '#contract/solvane/sms-requests.ts';
import { lang } from '#core/language.ts';
import { mapResult, type Result } from '#core/requests/request.ts';
import { Button } from '#ui/actions/button.tsx';
import { runRequest } from '#ui/actions/run-request.ts';
import { WORDS } from '#ui/common-words.ts';
import { Text } from '#ui/display/text.tsx';
import { type EditedRecord, editedRecord } from '#ui/form/edited-record.ts';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { TextAreaField, TextField } from '#ui/form/text-field.tsx';
import { badgeColumn, type Column, textColumn } from '#ui/table/columns.tsx';
import { RecordList } from '#ui/table/record-list.tsx';
import { eventData, signed } from '../event-data.ts';
import type { InEvent } from '../frame/event-view.tsx';
import { EVENT_WORDS } from '../words.ts';
import { bodyOf, smsTab } from './sms-data.ts';

const SHOWN_LENGTH = 120;
/**
 * Stands in as the help under the report text when the tab brings no waVarsHelp.
 */
const REPORT_VARIABLES = '{title} {couple} {date} {venue} {ahadi} {zilizokusanywa} {bado} {orodha} {akaunti} {stamp}';

const messageWord = () => lang('Message', 'Ujumbe');

export function bodyColumn<Row extends Wording>(): Column<Row> {
  // A body of exactly 120 characters is shown whole; one of 121 is cut to 120 and gets the
  // ellipsis.
  const shortened = (body: string) => (body.length > SHOWN_LENGTH ? `${body.slice(0, SHOWN_LENGTH)}…` : body);
  return {
    header: messageWord(),
    phone: 'wide',
    // The body is cut before its runs of line breaks are folded into one, so blank lines count
    // towards the 120 and the shown text can be shorter than that.
    cell: (row) => (
      <Text block size="small">
        {shortened(bodyOf(row)).replaceAll(/\n+/g, '\n')}
      </Text>
    ),
  };
}

type NamedWording = Wording & { name?: string };

/**
 * Shapes the dialog's opening values and also those of the record, so both have the same three
 * fields and a missing one reads as an empty string in each.
 */
const wordingValues = ({ name = '', bodySw = '', bodyEn = '' }: NamedWording) => ({ name, bodySw, bodyEn });

/**
 * What the two kinds of template do differently. A wording whose name is undefined gets no name
 * field, and rows gives the height of the Swahili field first, then the English.
 */
interface WordingDialog {
  title: string;
  wording: NamedWording;
  record?: EditedRecord<ReturnType<typeof wordingValues>> | undefined;
  help: string;
  rows: [swahili: number, english: number];
  save: (wording: Required<Wording>, name: string) => Promise<Result>;
}

/** A language that is left empty gets the other's text. */
function editWording({ title, wording, record, help, rows, save }: WordingDialog) {
  return openFormDialog({
    title,
    columns: 1,
    initial: wordingValues(wording),
    record,
    // The two bodies are joined before trimming, so either one is enough and spaces alone are
    // refused. The error is put on the Swahili field, the first of the two.
    validate: (values) => ({
      bodySw: !(values.bodySw + values.bodyEn).trim() && lang('Enter a message body.', 'Andika ujumbe.'),
    }),
    submit(values) {
      // Trimming comes first, so a body of mere spaces counts as empty and takes the other's text:
      // ' Karibu ' in Swahili and ' ' in English save 'Karibu' as both. Validation has made sure
      // that one of them has text.
      const [swahili, english] = [values.bodySw.trim(), values.bodyEn.trim()];
      return save({ bodySw: swahili || english, bodyEn: english || swahili }, values.name.trim());
    },
    success: EVENT_WORDS.saved(),
    // The test is for undefined and not for emptiness, because a new SMS template starts with an
    // empty name and must still show the field.
    body: ({ fields }) => (
      <>
        {wording.name !== undefined && <TextField field={fields.name} label={WORDS.name()} required />}
        <TextAreaField field={fields.bodySw} label={`${messageWord()} (SW)`} rows={rows[0]} hint={help} />
        <TextAreaField field={fields.bodyEn} label={`${messageWord()} (EN)`} rows={rows[1]} />
      </>
    ),
  });
}

export function SmsTemplates({ workspace: { params }, tab }: InEvent & { tab: SmsTab }) {
  const newTemplate = lang('New template', 'Kiolezo kipya');
  // Without a template this opens the dialog for a new one: the wording starts as just an empty
  // name, which keeps the name field visible, and saving goes to POST.
  const edit = (template?: SmsTemplate) =>
    void editWording({
      title: template?.name ?? newTemplate,
      wording: template ?? { name: '' },
      record: editedRecord(
        async () => mapResult(await smsTab.reload({ quietly: true }), ({ templates }) => templates),
        'id',
        template,
        wordingValues,
      ),
      help: '{jina} {tukio} {tarehe} {mahali} {ahadi} {salio} {kima} {simu}',
      rows: [4, 3],
      // The template that the dialog was opened with decides the request. An existing one is
      // replaced under its id; a new one has no id to send.
      save: (wording, name) =>
        template
          ? eventData.call('PUT /solvane/events/:eventId/sms/templates/:templateId', {
              params: { ...params, templateId: template.id },
              body: signed({ ...wording, name }),
            })
          : eventData.call('POST /solvane/events/:eventId/sms/templates', {
              params,
              body: signed({ ...wording, name }),
            }),
    });
  const remove = (templateId: string) =>
    runRequest({
      confirm: { message: lang('Delete this template?', 'Futa kiolezo hiki?'), danger: true },
      request: () =>
        eventData.call('DELETE /solvane/events/:eventId/sms/templates/:templateId', {
          params: { ...params, templateId },
        }),
      success: EVENT_WORDS.saved(),
    });
  return (
    <RecordList<SmsTemplate>
      heading={<h2>{lang('SMS templates', 'Violezo vya SMS')}</h2>}
      actions={
        <Button icon={Plus} onClick={() => edit()}>
          {newTemplate}
        </Button>
      }
      source={tab.templates}
      rowKey={(template) => template.id}
      search={false}
      columns={[textColumn(WORDS.name(), (template) => template.name, { strong: true }), bodyColumn()]}
      empty={lang('Keep a wording here to use it again.', 'Hifadhi ujumbe hapa ili uutumie tena.')}
      rowActions={(template) => [
        { label: WORDS.edit(), run: () => edit(template) },
        { label: WORDS.delete(), danger: true, run: () => remove(template.id) },
      ]}
    />
  );
}

const styleName = ({ labelEn, labelSw }: ReportTemplate) => lang(labelEn, labelSw);

export function ReportTemplates({ workspace: { params }, tab }: InEvent & { tab: SmsTab }) {
  // Unlike an SMS template, a report style takes its title from its two labels, in the language in
  // use.
  const edit = (template: ReportTemplate) =>
    void editWording({
      title: styleName(template),
      wording: template,
      record: editedRecord(
        async () => mapResult(await smsTab.reload({ quietly: true }), ({ waTemplates }) => waTemplates),
        'id',
        template,
        wordingValues,
      ),
      help: tab.waVarsHelp ?? REPORT_VARIABLES,
      rows: [10, 8],
      // Leaves out the name that editWording passes as second argument, so just the two bodies are
      // sent.
      save: (wording) =>
        eventData.call('PUT /solvane/events/:eventId/whatsapp-templates/:styleId', {
          params: { ...params, styleId: template.id },
          body: signed(wording),
        }),
    });
  // The DELETE removes the event's own wording of a style. It is offered just on rows marked
  // isCustom, as the others already have the default.
  const reset = (styleId: string) =>
    runRequest({
      confirm: lang('Reset this template to the built-in default?', 'Rudisha kiolezo cha chaguo-msingi?'),
      request: () =>
        eventData.call('DELETE /solvane/events/:eventId/whatsapp-templates/:styleId', {
          params: { ...params, styleId },
        }),
      success: EVENT_WORDS.saved(),
    });
  return (
    <RecordList<ReportTemplate>
      heading={<h2>{lang('WhatsApp report templates', 'Violezo vya ripoti za WhatsApp')}</h2>}
      source={tab.waTemplates}
      rowKey={(template) => template.id}
      search={false}
      columns={[
        textColumn(WORDS.name(), styleName, { strong: true }),
        bodyColumn(),
        badgeColumn(WORDS.status(), ({ isCustom }) =>
          isCustom ? { label: lang('Custom', 'Imehaririwa'), tone: 'info' } : undefined,
        ),
      ]}
      rowActions={(template) => [
        { label: WORDS.edit(), run: () => edit(template) },
        template.isCustom && { label: lang('Reset default', 'Rudisha chaguo-msingi'), run: () => reset(template.id) },
      ]}
    />
  );
}
