/*
 * Composes an SMS for guests, committees or a single guest, and either sends it now or schedules
 * it. The form starts from `smsPreset`; `selectionOf` turns its values into the audience used for
 * the live count and for the job. On submit the text and the time become a job, sending now asks
 * for confirmation, and `sendJob` posts it. `isScheduling` lives outside the form values and
 * decides whether the time counts at all, so validation, submit and draft restoring must all
 * respect it.
 */
import { useSignal } from '@preact/signals';
import { CalendarClock, Copy, Send } from 'lucide-preact';
import { useRef, useState } from 'preact/hooks';
import { instantOf, today } from '#contract/calendar-day.ts';
import { type JobAudience, type NewSmsJob, SIMULATED_JOB } from '#contract/solvane/sms-job.ts';
import type { SmsTab } from '#contract/solvane/sms-requests.ts';
import { dotted } from '#core/dotted.ts';
import { guestLanguage, lang } from '#core/language.ts';
import { passedTime } from '#features/sms-compose/time-to-come.ts';
import { Button } from '#ui/actions/button.tsx';
import { writeClipboard } from '#ui/actions/copy-text.ts';
import { WORDS } from '#ui/common-words.ts';
import { Card } from '#ui/display/card.tsx';
import { toast } from '#ui/feedback/toast.tsx';
import { DateTimeField } from '#ui/form/date-field.tsx';
import { FormDraft } from '#ui/form/form-draft.tsx';
import { Form, SubmitButton } from '#ui/form/form.tsx';
import { createMessageSave } from '#ui/form/message-save.ts';
import { MultiPickerField } from '#ui/form/multi-picker-field.tsx';
import { SelectField } from '#ui/form/select-field.tsx';
import { useForm } from '#ui/form/use-form.ts';
import { Row } from '#ui/screen/layout.tsx';
import { vocabulary } from '#ui/vocabulary.ts';
import { committeeData, eventData, signed } from '../event-data.ts';
import type { InEvent } from '../frame/event-view.tsx';
import { addedWindows } from '../guests/guest-filters.ts';
import { SmsTextField } from '../sms-sending/sms-text-field.tsx';
import { EVENT_WORDS, groupOptions, TAB_NAMES } from '../words.ts';
import { bodyOf, confirmSend, sendWithProgress, smsAudiences } from './sms-data.ts';
import { smsPreset } from './sms-mode.ts';

/**
 * Finds the template by its name, in either language and any case. `no.?pledge` allows one
 * character or none in between, so "No-pledge reminder" and "nopledge" both match.
 */
const PLEDGE_REQUEST = /ombi la kuweka ahadi|pledge request|no.?pledge/i;

const roles = vocabulary({
  all: ['Everyone', 'Wote'],
  leaders: ['Leaders only', 'Viongozi tu'],
  members: ['Members only', 'Wajumbe tu'],
});

/**
 * The preset may leave out the group and the guest. "all" is a real option value for the selects,
 * and `selectionOf` later removes it. The keys here also define the type that `selectionOf`
 * accepts.
 */
function firstValues({ audience, guestGroup = 'all', guestId = '' }: JobAudience) {
  return {
    audience,
    guestId,
    guestGroup,
    committees: Array<string>(),
    role: 'all',
    added: 'all',
    template: '',
    body: '',
    sendAt: '',
  };
}

/** The count and the send carry the same selection. */
function selectionOf({
  audience,
  guestId,
  guestGroup,
  committees,
  role,
  added,
}: ReturnType<typeof firstValues>): JobAudience {
  // "all" means no restriction, so it is left undefined instead of being sent as if it were the
  // name of a group, role or period.
  const narrowed = (choice: string) => (choice === 'all' ? undefined : choice);
  // Each audience takes only its own fields. Choices left over from another audience stay in the
  // form, but do not reach the count or the job.
  if (audience === 'guest') return { audience, guestId };
  // Several committees travel as one text: ids a and b become "a,b". No choice means every
  // committee, written as "*".
  if (audience === 'committee')
    return { audience, committeeId: committees.join(',') || '*', committeeRole: narrowed(role) };
  return { audience, guestGroup: narrowed(guestGroup), addedWindow: narrowed(added) };
}

/**
 * Nothing is shown until a count has arrived, yet a count of 0 is shown as such. People without a
 * valid phone are mentioned only when there are some.
 */
function CountLine({ params, selection }: { params: { eventId: string }; selection: JobAudience }) {
  const { count, skippedNoPhone = 0 } =
    eventData.useResource('GET /solvane/events/:eventId/sms/audience-preview', { params, query: selection }).data ?? {};
  const skipped =
    skippedNoPhone > 0 && lang(`${skippedNoPhone} without a valid phone`, `wasio na simu sahihi ${skippedNoPhone}`);
  return (
    <span role="status">
      {count !== undefined && dotted(lang(`${count} people`, `${count === 1 ? 'Mtu' : 'Watu'} ${count}`), skipped)}
    </span>
  );
}

/**
 * Copies the text trimmed, just as it would be sent. Text of spaces alone counts as no message.
 */
async function copyBody(body: string): Promise<void> {
  if (!body.trim()) toast(lang('Write a message first', 'Andika ujumbe kwanza'), 'error');
  else if (await writeClipboard(body.trim())) toast(lang('Message copied', 'Ujumbe umenakiliwa'));
  else toast(lang('Error', 'Hitilafu'), 'error');
}

/**
 * Kept outside the component so that the ref stays the same function between renders. An inline
 * function would be called again at each render and pull the focus back to the time field while
 * someone types elsewhere.
 */
const focusFirstField = (panel: HTMLElement | null) => panel?.querySelector('input')?.focus();

export function SmsCompose({ workspace: { params, event, guestsById }, tab }: InEvent & { tab: SmsTab }) {
  const isScheduling = useSignal(false);
  // What was written to some people never opens for others.
  const [draftName] = useState(() => ['event-sms', params.eventId, ...Object.values(smsPreset.value)].join(':'));
  // Created once for as long as the form is mounted, so repeated attempts go through the same
  // message save instead of a new one per render.
  const [sendJob] = useState(() =>
    createMessageSave((job: NewSmsJob) => {
      // Only a job sent now gets the progress display; a scheduled one is merely stored, so the
      // plain call is enough.
      const create = () => eventData.call('POST /solvane/events/:eventId/sms/jobs', { params, body: signed(job) });
      return job.sendNow ? sendWithProgress(create) : create();
    }),
  );
  const form = useForm({
    initial: firstValues(smsPreset.value),
    // With scheduling closed the check gives false, so a past time left in the hidden field cannot
    // block a message that is sent now.
    validate: ({ sendAt }) => ({ sendAt: isScheduling.value && passedTime(instantOf(sendAt)) }),
    async submit(values) {
      // The time is used only while scheduling is open. Otherwise `scheduledAt` is undefined, and
      // `sendNow` follows from that.
      const [body, scheduledAt] = [values.body.trim(), (isScheduling.value && instantOf(values.sendAt)) || undefined];
      // The one typed text fills both language fields; `locale` tells which language the guests
      // are addressed in.
      const job = {
        ...selectionOf(values),
        bodySw: body,
        bodyEn: body,
        locale: guestLanguage.value,
        sendNow: !scheduledAt,
        scheduledAt,
      };
      // Only an immediate send asks first. When it is declined, undefined is returned and no job
      // is created.
      if (!scheduledAt && !(await confirmSend(params, job))) return undefined;
      return sendJob(job);
    },
    // A failed or simulated job keeps its text in the form for another try. Otherwise template,
    // text and time are cleared, while the audience choices stay for the next message.
    // `isScheduling` is reset last because the toast still depends on it.
    onSaved({ job }, values) {
      if (isScheduling.value) toast(lang('SMS scheduled', 'SMS imepangwa'));
      if (job?.status !== 'failed' && job?.errorMessage !== SIMULATED_JOB)
        form.reset({ ...values, template: '', body: '', sendAt: '' });
      isScheduling.value = false;
    },
  });
  const { fields, values } = form;
  // Remembers what the pledge request replaced, together with the request's own text. It is a ref
  // because changing it needs no new render.
  const beforeRequest = useRef<{ request: string; typed: { template: string; body: string } }>(undefined);

  // Choosing "—" clears only the template; the text stays, since it may have been edited.
  function takeTemplate(template: SmsTab['templates'][number] | undefined) {
    form.set(template ? { template: template.id, body: bodyOf(template) } : { template: '' });
  }

  /** The request to pledge is not for those who did: with another audience, what was typed before comes back. */
  function chooseAudience(audience: string) {
    // Read before any `form.set` below, so that it holds what was there before this choice. With
    // "Karibu" typed, choosing `no_pledge` stores it and fills in the request; choosing another
    // audience brings "Karibu" back.
    const { template, body } = form.values;
    const request = audience === 'no_pledge' && tab.templates.find(({ name }) => PLEDGE_REQUEST.test(name));
    // The old text returns only if the request is still unchanged. Once edited, it is the
    // organiser's own text and stays.
    if (beforeRequest.current && body === beforeRequest.current.request) form.set(beforeRequest.current.typed);
    beforeRequest.current = request ? { request: bodyOf(request), typed: { template, body } } : undefined;
    form.set({ audience });
    if (request) takeTemplate(request);
  }

  const oneGuest = guestsById.get(values.guestId);
  // The single guest is offered by name, and only when the form holds the id of a guest in this
  // event. The other audiences show their size, with 0 when none is known.
  const audienceOptions = smsAudiences.options().flatMap(({ value, label }): { value: string; label: string }[] => {
    if (value === 'guest') return oneGuest ? [{ value, label: oneGuest.fullName }] : [];
    return [{ value, label: `${label} (${tab.audienceSizes[value] ?? 0})` }];
  });
  const footer = (
    <Row justify="end">
      <Button icon={Copy} onClick={() => copyBody(values.body)}>
        {lang('Copy', 'Nakili')}
      </Button>
      <Button
        icon={CalendarClock}
        aria-expanded={isScheduling.value}
        onClick={() => (isScheduling.value = !isScheduling.value)}
      >
        {lang('Schedule', 'Panga muda')}
      </Button>
      <SubmitButton of={form} icon={Send}>
        {isScheduling.value ? lang('Send at that time', 'Tuma muda huo') : WORDS.send()}
      </SubmitButton>
    </Row>
  );
  // A restored draft with a time reopens the scheduling field; otherwise the time would be hidden
  // and the message would go out at once. The field's `min` limits only the day, so an hour
  // already past today is caught by `validate`.
  return (
    <Card title={lang('New message', 'Ujumbe mpya')}>
      <Form form={form} footer={footer}>
        <FormDraft form={form} name={draftName} onRestored={() => (isScheduling.value = form.values.sendAt !== '')} />
        <SelectField<string>
          label={lang('Audience', 'Wapokeaji')}
          value={values.audience}
          onChange={chooseAudience}
          options={audienceOptions}
          hint={<CountLine params={params} selection={selectionOf(values)} />}
        />
        <SelectField
          label={lang('Template', 'Kiolezo')}
          value={values.template}
          onChange={(id) => takeTemplate(tab.templates.find((one) => one.id === id))}
          options={[{ value: '', label: '—' }, ...tab.templates.map(({ id, name }) => ({ value: id, label: name }))]}
        />
        {values.audience === 'committee' && (
          <>
            <MultiPickerField
              field={fields.committees}
              label={TAB_NAMES.committees()}
              placeholder={lang('Every committee', 'Kamati zote')}
              madeFrom={committeeData}
              options={(committeeData.data?.committees ?? []).map(({ id, name }) => ({ value: id, label: name }))}
            />
            <SelectField field={fields.role} label={lang('Role', 'Nafasi')} options={roles.options()} />
          </>
        )}
        {!['committee', 'guest'].includes(values.audience) && (
          <>
            <SelectField
              field={fields.guestGroup}
              label={EVENT_WORDS.group()}
              options={[{ value: 'all', label: EVENT_WORDS.allGroups() }, ...groupOptions(event)]}
            />
            <SelectField
              field={fields.added}
              label={lang('Added', 'Waliosajiliwa')}
              options={[{ value: 'all', label: lang('All time', 'Muda wote') }, ...addedWindows.options()]}
            />
          </>
        )}
        <SmsTextField value={values.body} onChange={(body) => form.set({ body })} />
        {isScheduling.value && (
          <div ref={focusFirstField}>
            <DateTimeField field={fields.sendAt} label={lang('Send at', 'Muda wa kutuma')} min={today()} required />
          </div>
        )}
      </Form>
    </Card>
  );
}
