/*
 * Orders an engagement report for a client, either written from the firm's records or attached as
 * a ready file. One form holds the values of both modes, and submit picks runAttach or runGenerate
 * by the mode; both post to the same address for that client. Once a report comes back, it is
 * handed to the caller while tellDraftReady reports the outcome and, if asked, stores a repeating
 * schedule.
 */
import { MAX_FILE_MEGABYTES } from '#contract/attorneys/case-records.ts';
import {
  type EngagementReport,
  type Frequency,
  rangePeriod,
} from '#contract/attorneys/client-reports/engagement-report.ts';
import { MINUTE_MS } from '#contract/durations.ts';
import { blobToBase64 } from '#core/files/base64.ts';
import { lang } from '#core/language.ts';
import { failureText } from '#core/requests/request.ts';
import { WORDS } from '#ui/common-words.ts';
import { Card } from '#ui/display/card.tsx';
import { Notice } from '#ui/feedback/notice.tsx';
import { toast } from '#ui/feedback/toast.tsx';
import { RadioField } from '#ui/form/choice-field.tsx';
import { FileField } from '#ui/form/files/file-field.tsx';
import { Form, SubmitButton } from '#ui/form/form.tsx';
import { SelectField } from '#ui/form/select-field.tsx';
import { CheckboxField } from '#ui/form/tick-field.tsx';
import { useForm } from '#ui/form/use-form.ts';
import { Row } from '#ui/screen/layout.tsx';
import { vocabulary } from '#ui/vocabulary.ts';
import { firm } from '../firm-data.ts';
import { firmFailure } from '../firm-failures.ts';
import { ClientPicker } from '../pickers/record-pickers.tsx';
import { ReportOptionFields, type ReportOptions, USUAL_OPTIONS } from './report-options.tsx';
import { failedAs, repeats, REPORT_FILES } from './report-terms.ts';

/**
 * Carries the values of both modes side by side, so a repeat or a file may still be set after the
 * mode was switched. Each submit path must therefore read only what belongs to its own mode.
 */
interface Order extends ReportOptions {
  mode: 'generate' | 'attach';
  clientId: string;
  range: string;
  /**
   * 'once' means that no schedule is wanted; it is never sent, as tellDraftReady returns before
   * the schedule request.
   */
  repeat: Frequency | 'once';
  includeInternal: boolean;
  files: File[];
}

const ranges = vocabulary<string>({
  this_month: ['This month', 'Mwezi huu'],
  last_month: ['Last month', 'Mwezi uliopita'],
  this_quarter: ['This quarter', 'Robo hii'],
  last_quarter: ['Last quarter', 'Robo iliyopita'],
  this_half: ['This half-year', 'Nusu mwaka huu'],
  last_half: ['Last half-year', 'Nusu mwaka uliopita'],
  this_year: ['This year', 'Mwaka huu'],
  last_year: ['Last year', 'Mwaka uliopita'],
  custom: ['Custom range', 'Tarehe nyingine'],
});

/**
 * The form's own start and end count only when rangePeriod has no period for the range. While it
 * does have one, dates typed earlier are ignored.
 */
const periodOf = ({ range, startAt, endAt }: Order) =>
  rangePeriod(range) ?? { preset: 'custom' as const, startAt, endAt };
const pickFileText = () => lang('Choose a PDF or Word file to attach', 'Chagua faili la PDF au Word la kuambatisha');

/**
 * Gives back the successful answer or a text that says what went wrong, so the form gets a result
 * in either case.
 */
async function runAttach(order: Order) {
  const [file] = order.files;
  // A failed read becomes undefined instead of a thrown error, so a missing file and an unreadable
  // one end in the same message. The check below compares with undefined because an empty string
  // would be falsy too.
  const fileData = file && (await blobToBase64(file).catch(() => undefined));
  if (!file || fileData === undefined) return lang('Could not read file', 'Imeshindwa kusoma faili');
  // A file that reports no name or type is sent as 'report.pdf' and 'application/pdf'.
  const made = await firm.call('POST /attorneys/clients/:clientId/engagement-reports', {
    params: order,
    body: {
      mode: 'attach',
      period: periodOf(order),
      language: order.language,
      fileName: file.name || 'report.pdf',
      contentType: file.type || 'application/pdf',
      fileData,
    },
  });
  // The failure is put into words here because the form's own failure option speaks of generating,
  // which would be the wrong message for an attachment.
  return made.ok ? made : failureText(made, failedAs('Attach failed', 'Imeshindwa kuambatisha'));
}

/**
 * Unpublished items are included on every run, whereas internal ones follow the tick box. The
 * timeout signal aborts the request after a minute, the longest wait that the notice under the
 * form announces.
 */
function runGenerate(order: Order) {
  const { language, polish, includeInternal } = order;
  return firm.call('POST /attorneys/clients/:clientId/engagement-reports', {
    params: order,
    body: { mode: 'generate', period: periodOf(order), language, polish, includeUnpublished: true, includeInternal },
    signal: AbortSignal.timeout(MINUTE_MS),
  });
}

/**
 * Attaching returns first, so a repeat chosen before the mode was switched creates no schedule. A
 * single report ends at the next return, and only a real frequency reaches the request.
 */
async function tellDraftReady({ mode, repeat: frequency, clientId, language, polish, includeInternal }: Order) {
  if (mode === 'attach') return toast(lang('Report attached as draft', 'Ripoti imeambatishwa kama rasimu'));
  const ready = lang(
    'Draft report ready. Review it, then email it, send it on WhatsApp or show it on the portal.',
    'Rasimu ya ripoti iko tayari. Ikague, kisha itume kwa barua pepe au WhatsApp, au ionyeshe kwenye portal.',
  );
  if (frequency === 'once') return toast(ready);
  // No range is sent: the chosen period applies to the draft just made, and the schedule knows
  // only its frequency.
  const saved = await firm.call('POST /attorneys/engagement-reports/schedules', {
    body: { clientId, frequency, language, polish, includeInternal },
  });
  // The draft already exists at this point, so a schedule that could not be saved must not look
  // like a failed report. The message still opens with the draft being ready, then adds the reason
  // and appears as a warning.
  const outcome = saved.ok
    ? lang(
        'Repeating report saved. A new draft is prepared after each period; nothing is sent automatically.',
        'Ripoti ya kujirudia imehifadhiwa. Rasimu mpya huandaliwa baada ya kila kipindi; hakuna kinachotumwa chenyewe.',
      )
    : `${lang('The repeat could not be saved', 'Marudio hayakuhifadhiwa')}: ${failureText(saved, firmFailure())}`;
  return toast(`${ready} ${outcome}`, saved.ok ? 'success' : 'warning', { duration: 12_000 });
}

export function ComposePane({ onDraft }: { onDraft: (report: EngagementReport) => unknown }) {
  const form = useForm<Order, EngagementReport>({
    initial: {
      ...USUAL_OPTIONS,
      mode: 'generate',
      clientId: '',
      range: 'this_month',
      repeat: 'once',
      includeInternal: false,
      files: [],
    },
    submit: (order) => (order.mode === 'attach' ? runAttach(order) : runGenerate(order)),
    // The promise is left unawaited on purpose: onDraft gets the report at once, while the
    // schedule may still be on its way. Waiting here would hold the draft back for a request that
    // does not affect it.
    onSaved(report, order) {
      void tellDraftReady(order);
      onDraft(report);
    },
    failure: failedAs('Generate failed', 'Imeshindwa kutengeneza'),
  });
  const { fields } = form;
  // Taken from the live field, so the button text, the file input and the options for generating
  // change together with the radio choice.
  const isAttaching = fields.mode.value === 'attach';
  const footer = (
    <Row justify="end">
      <SubmitButton of={form}>
        {isAttaching ? lang('Attach report', 'Ambatisha ripoti') : lang('Generate report', 'Tengeneza ripoti')}
      </SubmitButton>
    </Row>
  );
  // The file input, with its required rule, is rendered only when attaching, so a missing file
  // does not stand in the way of generating. The busy notice is kept to generating, since
  // attaching collects no records.
  return (
    <Card>
      <Form form={form} footer={footer}>
        <RadioField
          wide
          layout="row"
          field={fields.mode}
          label={lang('Report', 'Ripoti')}
          options={[
            { value: 'generate', label: lang('Write it from our records', 'Iandike kutoka kumbukumbu zetu') },
            { value: 'attach', label: lang('Attach a ready file', 'Ambatisha faili lililo tayari') },
          ]}
        />
        <ClientPicker
          wide
          field={fields.clientId}
          label={lang('Client', 'Mteja')}
          required={lang('Pick a customer first', 'Chagua mteja kwanza')}
        />
        <SelectField field={fields.range} label={WORDS.period()} options={ranges.options()} />
        <ReportOptionFields fields={fields} isCustom={fields.range.value === 'custom'} isAttached={isAttaching} />
        {isAttaching ? (
          <FileField
            wide
            field={fields.files}
            label={lang('File', 'Faili')}
            accept={REPORT_FILES}
            maxMegabytes={MAX_FILE_MEGABYTES}
            required={pickFileText()}
          />
        ) : (
          <>
            <CheckboxField
              wide
              field={fields.includeInternal}
              label={lang('Include internal items', 'Jumuisha mambo ya ndani')}
              hint={lang(
                'Entries, documents and tasks that the client has not been shown.',
                'Shughuli, nyaraka na kazi ambazo mteja hajaonyeshwa.',
              )}
            />
            <SelectField field={fields.repeat} label={lang('Repeat', 'Rudia')} options={repeats.options()} />
          </>
        )}
      </Form>
      {form.busy.value && !isAttaching && (
        <Notice>
          {lang(
            'Collecting cases, court dates, documents, bookings and tasks, then writing the report. This can take up to a minute…',
            'Inakusanya mashauri, tarehe za mahakama, nyaraka, miadi na kazi, kisha kuandika ripoti. Inaweza kuchukua hadi dakika moja…',
          )}
        </Notice>
      )}
    </Card>
  );
}
