/*
 * Opens a drawer for one candidate, where the stage, rating and notes can be changed, and builds
 * the menu that cards and rows use to reach it. Callers pass an id, not a record: the drawer looks
 * the candidate up in the shared `candidates` list while rendering, so it shows what that list
 * holds. Rating and notes go to the same PATCH address in separate requests, each carrying its own
 * field. Opening starts in `openCandidateDrawer`, which checks the list before the dialog is made.
 */
import { UserSearch } from 'lucide-preact';
import type { ServedCandidate } from '#contract/recruiting/candidate-requests.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { hrData } from '#features/hr/hr-data.ts';
import { Stars } from '#features/job-posting/stars.tsx';
import { Button } from '#ui/actions/button.tsx';
import { Menu, type Action } from '#ui/actions/menu.tsx';
import { runRequest } from '#ui/actions/run-request.ts';
import { WORDS } from '#ui/common-words.ts';
import { Badge } from '#ui/display/badge.tsx';
import { partOf } from '#ui/feedback/loaded.tsx';
import { toast } from '#ui/feedback/toast.tsx';
import { editedRecord } from '#ui/form/edited-record.ts';
import { FormContext } from '#ui/form/form-context.ts';
import { FormMessage } from '#ui/form/form.tsx';
import { TextAreaField } from '#ui/form/text-field.tsx';
import { useForm } from '#ui/form/use-form.ts';
import { useStored } from '#ui/form/use-stored.ts';
import { openDialog } from '#ui/overlay/open-dialog.tsx';
import { RecordDrawer } from '#ui/overlay/record-drawer.tsx';
import { useUnsavedGuard } from '#ui/overlay/unsaved-guard.ts';
import { Row } from '#ui/screen/layout.tsx';
import { ActivityFeed } from '../activity-feed.tsx';
import { candidates, findCandidate } from '../recruiting-records.ts';
import { failed, STAGES } from '../recruiting-terms.ts';
import { candidateActions, stageChoices } from './candidate-actions.ts';
import { ApplicationTab, ProfileTab } from './candidate-tabs.tsx';

export function StageBadge({ stage }: Pick<ServedCandidate, 'stage'>) {
  // A stage whose look names no tone gets 'info', the same default that the drawer's own badge
  // starts from.
  const { label, tone = 'info' } = STAGES.look(stage);
  return <Badge tone={tone}>{label}</Badge>;
}

/**
 * The body carries the rating alone, so a click on the stars does not send along notes that are
 * still being typed.
 */
function saveCandidate(candidateId: string, body: { rating: number }, success: string) {
  return runRequest({
    request: () => hrData.call('PATCH /hr-payroll/candidates/:candidateId', { params: { candidateId }, body }),
    success,
    failure: failed(),
  });
}

/**
 * Gives `{ notes: '' }` both for a candidate that is not in the list and for one without notes, so
 * the form has a string to edit in either case. The form's initial value and its edited record
 * both go through here and therefore have the same shape.
 */
const notesOf = ({ notes = '' }: Partial<ServedCandidate> = {}) => ({ notes });

/** Kept here rather than in the notes box, so that neither a change of tab nor a failed reload loses them. */
function useNotes(candidateId: string) {
  const candidate = findCandidate(candidateId);
  const stored = notesOf(candidate);
  // The fields come from `notesOf`, so the submitted body is `{ notes }` and nothing else of the
  // candidate.
  const form = useForm({
    initial: stored,
    record: editedRecord(candidates, 'candidateId', candidate, notesOf),
    submit: (body) => hrData.call('PATCH /hr-payroll/candidates/:candidateId', { params: { candidateId }, body }),
    failure: failed(),
    staysOpen: true,
    onSaved: () => toast(lang('Notes saved', 'Maelezo yamehifadhiwa')),
  });
  // Passed as a function, so that the guard can read `dirty` at the moment it asks instead of
  // keeping the value from this render.
  useUnsavedGuard(() => form.dirty.value);
  // The initial value may have been taken before the candidate was in the list, so the notes found
  // on this render are handed to the form as well.
  useStored(form, stored);

  return (
    <FormContext.Provider value={form}>
      <TextAreaField
        id="rec-drawer-notes"
        aria-label={WORDS.notes()}
        placeholder={lang('Only your team sees these notes.', 'Timu yako pekee huona maelezo haya.')}
        rows={8}
        field={form.fields.notes}
      />
      <FormMessage form={form} />
      <Row justify="end">
        <Button variant="primary" busy={form.busy.value} onClick={form.submit}>
          {lang('Save notes', 'Hifadhi maelezo')}
        </Button>
      </Row>
    </FormContext.Provider>
  );
}

function StageAndRating({ candidate }: { candidate: ServedCandidate }) {
  const saveRating = (rating: number) =>
    saveCandidate(candidate.candidateId, { rating }, lang('Rating saved', 'Alama zimehifadhiwa'));
  // A candidate without a rating is given to the stars as 0.
  return (
    <Row justify="between">
      <Menu size="small" label={lang('Move to', 'Hamishia')} actions={stageChoices(candidate)} />
      <Stars rating={candidate.rating ?? 0} onRate={saveRating} />
    </Row>
  );
}

/**
 * `useResource` is a hook and needs a component to run in; `describe` in the drawer is a plain
 * callback that could not hold it.
 */
function CandidateActivity({ candidateId }: { candidateId: string }) {
  const params = { candidateId };
  return <ActivityFeed source={hrData.useResource('GET /hr-payroll/candidates/:candidateId/activity', { params })} />;
}

function CandidateDrawer({ candidateId }: { candidateId: string }) {
  // Called at the top of the component and not inside `describe`, so that its hooks run in the
  // same order whether or not the candidate is found.
  const notes = useNotes(candidateId);
  // `describe` turns the found record into the drawer's heading, menu and tabs. The description
  // shows the first eight characters of the id: 'a1b2c3d4-e5f6' becomes '#a1b2c3d4'. Without an
  // application the third entry of `tabs` is falsy and stands for no tab.
  return (
    <RecordDrawer<ServedCandidate>
      size="medium"
      source={partOf(candidates, () => findCandidate(candidateId))}
      kind={lang('Candidate', 'Mwombaji')}
      missing={lang('Candidate not found', 'Mwombaji hakupatikana')}
      describe={(candidate) => ({
        name: candidate.fullName,
        description: dotted(candidate.requisitionTitle, `#${candidateId.slice(0, 8)}`),
        badge: { tone: 'info', ...STAGES.look(candidate.stage) },
        actions: candidateActions(candidate),
        summary: <StageAndRating candidate={candidate} />,
        tabs: [
          {
            id: 'activity',
            label: lang('Activity', 'Shughuli'),
            content: <CandidateActivity candidateId={candidateId} />,
          },
          { id: 'profile', label: lang('Profile', 'Wasifu'), content: <ProfileTab candidate={candidate} /> },
          candidate.application && {
            id: 'application',
            label: lang('Application', 'Maombi'),
            content: <ApplicationTab candidate={candidate} />,
          },
          { id: 'notes', label: WORDS.notes(), content: notes },
        ],
      })}
    />
  );
}

export function openCandidateDrawer(candidateId: string): void {
  // An id that the list does not hold may belong to a candidate added since it was loaded, so the
  // list is invalidated before the drawer looks there. A known id opens without this.
  if (!findCandidate(candidateId)) candidates.invalidate();
  void openDialog(() => <CandidateDrawer candidateId={candidateId} />);
}

/** The menu of a candidate's card or row. */
export function candidateMenu(candidate: ServedCandidate): Action[] {
  const view = () => openCandidateDrawer(candidate.candidateId);
  // Viewing comes first; the candidate list appends its stage choices after these entries.
  return [
    { label: lang('View profile', 'Tazama wasifu'), icon: UserSearch, run: view },
    ...candidateActions(candidate),
  ];
}
