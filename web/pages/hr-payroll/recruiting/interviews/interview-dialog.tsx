/*
 * Schedules an interview through a form dialog and can write the candidate an invitation along the
 * way. The form's values are the single source: the fields edit them, invitationOf turns them into
 * a letter for the preview, and interviewBody turns them into the request, calling invitationOf
 * again so that the letter sent is worded like the one previewed. The chosen mode decides which
 * place field is shown and which one is sent. Video services and their connection state come from
 * the module that the connections page uses too.
 */
import { X } from 'lucide-preact';
import { instantOf } from '#contract/calendar-day.ts';
import type { ServedCandidate } from '#contract/recruiting/candidate-requests.ts';
import type { Interview, InterviewInput, VideoProvider } from '#contract/recruiting/interview.ts';
import { counted } from '#contract/wording.ts';
import { lang } from '#core/language.ts';
import { formatDateTime } from '#core/time/dates.ts';
import { filledIn } from '#features/hr/filled-in.ts';
import { hrData } from '#features/hr/hr-data.ts';
import { EmployeeField } from '#features/hr/people-fields.tsx';
import { IconButton } from '#ui/actions/button.tsx';
import { WORDS } from '#ui/common-words.ts';
import { Avatar } from '#ui/display/avatar.tsx';
import { Item, ItemList } from '#ui/display/item-list.tsx';
import { Text } from '#ui/display/text.tsx';
import { Notice } from '#ui/feedback/notice.tsx';
import { RadioField } from '#ui/form/choice-field.tsx';
import { DateTimeField } from '#ui/form/date-field.tsx';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { NumberField } from '#ui/form/number-field.tsx';
import { TextField } from '#ui/form/text-field.tsx';
import { CheckboxField } from '#ui/form/tick-field.tsx';
import type { FormState } from '#ui/form/use-form.ts';
import { Stack } from '#ui/screen/layout.tsx';
import { Segmented } from '#ui/screen/tabs.tsx';
import { vocabulary } from '#ui/vocabulary.ts';
import { CandidateField, JobField } from '../record-pickers.tsx';
import { findCandidate, findJob, jobNumber } from '../recruiting-records.ts';
import { PROVIDERS, ProviderStatus } from './video-connections.tsx';

export const MEETING_MODES = vocabulary<Interview['mode']>({
  in_app_video: ['Online meeting', 'Mkutano wa mtandaoni'],
  on_site: ['On site', 'Ofisini'],
  third_party_call: ['Own meeting link', 'Kiungo chako cha mkutano'],
});

/**
 * Holds the values of all modes at once, so switching the mode needs no new shape. What doesn't
 * belong to the chosen mode is left out later, in interviewBody.
 */
interface InterviewValues extends Pick<Interview, 'candidateId' | 'requisitionId' | 'mode' | 'durationMinutes'> {
  /** A day and a time in East Africa. */
  when: string;
  interviewerUserId: string;
  /**
   * Always set, even for a meeting on site; it counts only while the mode is in_app_video.
   */
  provider: VideoProvider;
  /** The address or the link, by the mode. */
  place: string;
  sendsInvitation: boolean;
}

type Props = { form: FormState<InterviewValues> };

/**
 * The fallback to the first provider gives callers a definite result, since find may return
 * undefined as far as the types can tell.
 */
const providerOf = (key: VideoProvider) => PROVIDERS.find((provider) => provider.key === key) ?? PROVIDERS[0];

/** Empty when there is nobody to write to, or no time to tell yet. */
function invitationOf(values: InterviewValues): string {
  // Both lookups can come back with nothing, for instance after a record was cleared in
  // ChosenRecords, so the letter is built only once the candidate and the job are found.
  const candidate = findCandidate(values.candidateId);
  const title = findJob(values.requisitionId)?.title;
  // The email is tested here as well as in InterviewFields, because the tick starts as true and
  // stays so while its box is hidden for a candidate without an address.
  if (!values.sendsInvitation || !candidate?.email || !title || !values.when) return '';
  const when = formatDateTime(instantOf(values.when));
  // An online meeting has no link yet at this point, so the letter names the service instead, such
  // as "Zoom". The other modes print what was typed as the place.
  const where = values.mode === 'in_app_video' ? providerOf(values.provider).name : values.place;
  const minutes = values.durationMinutes;
  return lang(
    `Dear ${candidate.fullName},\nYou are invited to an interview for ${title}.\nWhen: ${when} EAT (${counted(minutes, 'minute')})\nWhere: ${where}`,
    `Ndugu ${candidate.fullName},\nUnaalikwa kwenye usaili wa kazi ya ${title}.\nMuda: ${when} EAT (dakika ${minutes})\nMahali: ${where}`,
  );
}

function interviewBody(values: InterviewValues): InterviewInput {
  const { candidateId, requisitionId, mode, durationMinutes, interviewerUserId, provider } = values;
  const place = values.place.trim();
  // One entry per mode, of which only the chosen one is spread into the body. With on_site and the
  // place " Room 4 ", the body gets location "Room 4" and neither a provider nor a meetingLink. A
  // new mode needs an entry here, under the same key as in MEETING_MODES.
  const meeting = {
    in_app_video: { provider },
    on_site: { location: place },
    third_party_call: { meetingLink: place },
  };
  return {
    candidateId,
    requisitionId,
    mode,
    ...meeting[mode],
    scheduledAt: instantOf(values.when),
    durationMinutes,
    ...filledIn({ interviewerUserId, invitation: invitationOf(values) }),
  };
}

/**
 * Shows the picked records in full, each with a button that empties its id in the form. The
 * records are looked up again from the ids on each render, so clearing an id is enough to make its
 * row disappear. Clearing the candidate leaves the job in place, and the other way round.
 */
function ChosenRecords({ form }: Props) {
  const candidate = findCandidate(form.fields.candidateId.value);
  const job = findJob(form.fields.requisitionId.value);
  // Without this an empty list would stand between the pickers and the date.
  if (!candidate && !job) return null;
  const clear = (label: string, changes: Partial<InterviewValues>) => (
    <IconButton icon={X} size="small" label={label} onClick={() => form.set(changes)} />
  );
  return (
    <ItemList>
      {candidate && (
        <Item
          leading={<Avatar name={candidate.fullName} />}
          title={candidate.fullName}
          detail={[
            lang('Candidate ID #', 'Namba ya mwombaji #') + candidate.candidateId.slice(0, 8),
            candidate.email || '—',
            ...(candidate.phone ? [candidate.phone] : []),
          ].join(' · ')}
          trailing={clear(lang('Clear candidate', 'Ondoa mwombaji'), { candidateId: '' })}
        />
      )}
      {job && (
        <Item
          title={job.title}
          detail={lang('Job ID ', 'Namba ya kazi ') + jobNumber(job)}
          trailing={clear(lang('Clear job', 'Ondoa kazi'), { requisitionId: '' })}
        />
      )}
    </ItemList>
  );
}

/**
 * Picks the field for the mode: a choice of service with its connection state for an online
 * meeting, otherwise one required text. On site and own link share the field "place" and differ
 * only in label and placeholder, which is why InterviewFields empties it when the mode changes.
 */
function MeetingPlace({ form: { fields } }: Props) {
  if (fields.mode.value === 'in_app_video') {
    const provider = providerOf(fields.provider.value);
    return (
      <Stack id="iv-provider-wrap" gap="small" align="start">
        <Segmented
          label={lang('Meeting service', 'Huduma ya mkutano')}
          options={PROVIDERS.map(({ key, name }) => ({ value: key, label: name }))}
          value={fields.provider.value}
          onChange={(key) => (fields.provider.value = key)}
        />
        <ProviderStatus
          id="iv-provider-status"
          provider={provider}
          fullStop
          signingIn={lang(`Opening ${provider.account} sign-in…`, `Inafungua kuingia ${provider.account}…`)}
        />
      </Stack>
    );
  }
  const words =
    fields.mode.value === 'on_site'
      ? { label: lang('Location', 'Mahali'), placeholder: lang('Office address / room', 'Anwani ya ofisi / chumba') }
      : {
          label: lang('Meeting link', 'Kiungo cha mkutano'),
          placeholder: lang(
            'https://… (paste your Meet/Zoom/Teams link)',
            'https://… (bandika kiungo cha Meet/Zoom/Teams)',
          ),
        };
  return <TextField id="iv-link" wide required {...words} field={fields.place} />;
}

/**
 * Lays out the dialog's fields from the current values. Picking a candidate also sets the job to
 * the one that candidate belongs to, replacing a job chosen before; the job can still be changed
 * afterwards.
 */
function InterviewFields({ form }: Props) {
  const { fields, values } = form;
  // An empty text hides the preview below, so the preview appears only when a letter would really
  // be included: tick set, email known, job found and time chosen.
  const invitation = invitationOf(values);

  return (
    <>
      <CandidateField
        id="iv-cand"
        field={fields.candidateId}
        onPick={({ requisitionId }) => form.set({ requisitionId })}
      />
      <JobField id="iv-req" field={fields.requisitionId} />
      <ChosenRecords form={form} />
      <DateTimeField label={WORDS.date()} field={fields.when} required />
      <NumberField label={lang('Minutes', 'Dakika')} whole min={5} max={600} field={fields.durationMinutes} />
      <EmployeeField label={lang('Interviewer', 'Msaili')} field={fields.interviewerUserId} />
      <RadioField
        id="iv-mode"
        wide
        label={lang('Meeting mode', 'Njia ya mkutano')}
        options={MEETING_MODES.options()}
        field={fields.mode}
        // An address is no link, nor a link an address.
        onChange={() => form.set({ place: '' })}
      />
      <MeetingPlace form={form} />
      {findCandidate(values.candidateId)?.email && (
        <CheckboxField
          wide
          label={lang('Email the candidate an invitation', 'Mtumie mwombaji mwaliko kwa barua pepe')}
          field={fields.sendsInvitation}
        />
      )}
      {invitation && (
        <Notice tone="neutral" title={lang('Invitation preview', 'Mwonekano wa mwaliko')}>
          <Text block>{invitation}</Text>
        </Notice>
      )}
    </>
  );
}

/**
 * Opens the dialog empty, or with a candidate and that candidate's job filled in already. The rest
 * starts as a 30-minute Zoom meeting with the invitation ticked and no time set.
 */
export function openCreateInterview(candidate?: ServedCandidate): void {
  void openFormDialog<InterviewValues, unknown>({
    title: lang('Schedule Interview', 'Panga Usaili'),
    size: 'large',
    submitLabel: lang('Schedule', 'Panga'),
    initial: {
      candidateId: candidate?.candidateId ?? '',
      requisitionId: candidate?.requisitionId ?? '',
      when: '',
      durationMinutes: 30,
      interviewerUserId: '',
      mode: 'in_app_video',
      provider: 'zoom',
      place: '',
      sendsInvitation: true,
    },
    submit: (values) => hrData.call('POST /hr-payroll/interviews', { body: interviewBody(values) }),
    failure: lang('Could not schedule the interview.', 'Imeshindwa kupanga usaili.'),
    success: lang('Interview scheduled', 'Usaili umepangwa'),
    body: (form) => <InterviewFields form={form} />,
  });
}
