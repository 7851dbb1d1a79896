import { useSignal } from '@preact/signals';
import { UserSearch } from 'lucide-preact';
import { useState } from 'preact/hooks';
import type { Candidate } from '#contract/recruiting/candidate.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { hrApi } from '#features/hr/hr-api.ts';
import { Stars } from '#features/job-posting/stars.tsx';
import { ActionButtons } from '#ui/action-buttons.tsx';
import { Badge } from '#ui/badge.tsx';
import { Button } from '#ui/button.tsx';
import { EmptyState } from '#ui/empty-state.tsx';
import { TextAreaField } from '#ui/form/text-field.tsx';
import { Row } from '#ui/layout.tsx';
import { Loaded } from '#ui/loaded.tsx';
import { Menu, type Action } from '#ui/menu.tsx';
import { Drawer } from '#ui/overlay/dialog.tsx';
import { openDialog } from '#ui/overlay/open-dialog.tsx';
import { useUnsavedGuard } from '#ui/overlay/unsaved-guard.ts';
import { runRequest } from '#ui/run-request.ts';
import { Tabs } from '#ui/tabs.tsx';
import { ActivityFeed } from '../activity-feed.tsx';
import { candidates, findCandidate, recordPath } from '../recruiting-records.ts';
import { failed, STAGES } from '../recruiting-terms.ts';
import { candidateActions, stageChoices } from './candidate-actions.ts';
import { ApplicationTab, ProfileTab } from './candidate-tabs.tsx';

export function StageBadge({ stage }: Pick<Candidate, 'stage'>) {
  const { label, tone = 'info' } = STAGES.look(stage);
  return <Badge tone={tone}>{label}</Badge>;
}

function saveCandidate(candidateId: string, changes: Partial<Candidate>, success: string) {
  return runRequest({
    request: () => hrApi.patch(recordPath('candidates', candidateId), changes),
    success,
    failure: failed(),
    reload: candidates,
  });
}

/** Kept here rather than in the notes box, so that neither a change of tab nor a failed reload loses them. */
function useNotes(candidateId: string) {
  const typed = useSignal<string | undefined>(undefined);
  const saved = useSignal<string | undefined>(undefined);
  useUnsavedGuard(() => typed.value !== saved.value);
  const notes = typed.value ?? findCandidate(candidateId)?.notes ?? '';

  async function save() {
    const sent = typed.value;
    if (await saveCandidate(candidateId, { notes }, lang('Notes saved', 'Maelezo yamehifadhiwa'))) saved.value = sent;
  }

  return (
    <>
      <TextAreaField
        id="rec-drawer-notes"
        aria-label={lang('Notes', 'Maelezo')}
        placeholder={lang('Only your team sees these notes.', 'Timu yako pekee huona maelezo haya.')}
        rows={8}
        value={notes}
        onChange={(text) => (typed.value = text)}
      />
      <Row justify="end">
        <Button variant="primary" onClick={save}>
          {lang('Save notes', 'Hifadhi maelezo')}
        </Button>
      </Row>
    </>
  );
}

function CandidateDrawer({ candidateId }: { candidateId: string }) {
  const [tab, setTab] = useState('activity');
  const notes = useNotes(candidateId);
  const candidate = findCandidate(candidateId);
  if (!candidate) {
    return (
      <Drawer title={lang('Candidate', 'Mwombaji')}>
        <Loaded resource={candidates}>
          {() => <EmptyState>{lang('Candidate not found', 'Mwombaji hakupatikana')}</EmptyState>}
        </Loaded>
      </Drawer>
    );
  }
  return (
    <Drawer
      title={candidate.fullName}
      description={dotted(candidate.requisitionTitle, `#${candidateId.slice(0, 8)}`)}
      footer={<ActionButtons actions={candidateActions(candidate)} />}
    >
      <Row justify="between">
        <Row>
          <StageBadge stage={candidate.stage} />
          <Menu size="small" label={lang('Move to', 'Hamishia')} actions={stageChoices(candidate)} />
        </Row>
        <Stars
          rating={candidate.rating ?? 0}
          onRate={(rating) => saveCandidate(candidateId, { rating }, lang('Rating saved', 'Alama zimehifadhiwa'))}
        />
      </Row>
      <Tabs
        label={lang('Candidate', 'Mwombaji')}
        value={tab}
        onChange={setTab}
        options={[
          { value: 'activity', label: lang('Activity', 'Shughuli') },
          { value: 'profile', label: lang('Profile', 'Wasifu') },
          candidate.application && { value: 'application', label: lang('Application', 'Maombi') },
          { value: 'notes', label: lang('Notes', 'Maelezo') },
        ]}
      />
      {tab === 'activity' && <ActivityFeed path={recordPath('candidates', candidateId)} record={candidate} />}
      {tab === 'profile' && <ProfileTab candidate={candidate} />}
      {tab === 'application' && <ApplicationTab candidate={candidate} />}
      {tab === 'notes' && notes}
    </Drawer>
  );
}

export function openCandidateDrawer(candidateId: string): void {
  if (!findCandidate(candidateId)) candidates.invalidate();
  void openDialog(() => <CandidateDrawer candidateId={candidateId} />);
}

/** The menu of a candidate's card or row. */
export function candidateMenu(candidate: Candidate): Action[] {
  const view = () => openCandidateDrawer(candidate.candidateId);
  return [
    { label: lang('View profile', 'Tazama wasifu'), icon: UserSearch, run: view },
    ...candidateActions(candidate),
  ];
}
