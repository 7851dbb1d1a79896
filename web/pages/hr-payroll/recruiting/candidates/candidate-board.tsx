/*
 * Shows the candidates of one job as cards in columns by stage, with a name search and a switch
 * for the rejected column. The shared candidates resource covers more than one job, so the board
 * filters it by requisition on each render. Search text and switch are signals local to the board;
 * changing either redraws it. Dropping a card on another column calls moveCandidate, and opening
 * one leads to the drawer.
 */
import { useSignal } from '@preact/signals';
import { Plus, Sparkles, Star } from 'lucide-preact';
import type { ServedCandidate } from '#contract/recruiting/candidate-requests.ts';
import { holdsTyped } from '#contract/search-text.ts';
import { lang } from '#core/language.ts';
import { Button } from '#ui/actions/button.tsx';
import { Menu } from '#ui/actions/menu.tsx';
import { Badge } from '#ui/display/badge.tsx';
import { StageBoard } from '#ui/display/stage-board.tsx';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { CheckboxField } from '#ui/form/tick-field.tsx';
import { Row, Stack, Toolbar } from '#ui/screen/layout.tsx';
import { SearchBox } from '#ui/screen/search-box.tsx';
import { candidates } from '../recruiting-records.ts';
import { SOURCES, STAGES } from '../recruiting-terms.ts';
import { openNewCandidate } from './candidate-dialogs.tsx';
import { candidateMenu, openCandidateDrawer } from './candidate-drawer.tsx';
import { moveCandidate } from './move-candidate.ts';
import './candidate-board.css';

/**
 * Boolean turns a rating of 0 or a missing one into false, which draws nothing; a bare 0 before &&
 * would be printed on the card. The screening badge depends on the screening object being there,
 * so a score of 0 is still shown as 0%.
 */
function CandidateCard({ candidate }: { candidate: ServedCandidate }) {
  const { fullName, source, rating, screening } = candidate;
  return (
    <>
      <Stack gap="tight">
        <strong>{fullName}</strong>
        <Row gap="tight">
          <small class="muted">{SOURCES.label(source)}</small>
          {Boolean(rating) && (
            <Badge tone="warning" icon={Star} title={lang('Rating', 'Alama')}>
              {rating}
            </Badge>
          )}
          {screening && (
            <Badge tone="highlight" icon={Sparkles} title={screening.summary}>
              {screening.score}%
            </Badge>
          )}
        </Row>
      </Stack>
      <Menu size="small" actions={candidateMenu(candidate)} />
    </>
  );
}

export function CandidateBoard({ requisitionId }: { requisitionId: string }) {
  const search = useSignal('');
  const showRejected = useSignal(false);
  // Prepared once per render, not once per candidate: '  Asha ' is searched as 'asha'.
  const searched = search.value.trim().toLowerCase();
  // The switch adds or removes the rejected column and leaves the order of the others as STAGES
  // gives it.
  const stages = STAGES.values
    .filter((stage) => showRejected.value || stage !== 'rejected')
    .map((id) => ({ id, ...STAGES.look(id) }));
  // Stage plays no part here, so the cards handed to the board include rejected candidates even
  // while their column is hidden.
  const isShown = (candidate: ServedCandidate) =>
    candidate.requisitionId === requisitionId && holdsTyped(candidate.fullName, searched);

  // Passing the job along means the dialog has no need to ask for one.
  const add = (
    <Button variant="primary" icon={Plus} onClick={() => openNewCandidate(requisitionId)}>
      {lang('Add Candidate', 'Ongeza Mwombaji')}
    </Button>
  );
  // The toolbar stands outside Loaded, so searching and adding do not depend on the candidates
  // having arrived.
  return (
    <Stack id="jd-cand-body" class="candidate-board">
      <Toolbar actions={add}>
        <SearchBox
          placeholder={lang('Search candidates…', 'Tafuta waombaji…')}
          value={search.value}
          onInput={(text) => (search.value = text)}
        />
        <CheckboxField label={lang('Show rejected', 'Onyesha waliokataliwa')} field={showRejected} />
      </Toolbar>
      <Loaded resource={candidates}>
        {(all) => (
          <StageBoard
            label={lang('Candidates', 'Waombaji')}
            stages={stages}
            cards={all.filter(isShown)}
            cardKey={({ candidateId }) => candidateId}
            stageOf={({ stage }) => stage}
            drawCard={(candidate) => <CandidateCard candidate={candidate} />}
            onMove={({ candidateId }, stage) => moveCandidate(candidateId, stage)}
            onOpen={({ candidateId }) => openCandidateDrawer(candidateId)}
            empty={lang('No candidates', 'Hakuna waombaji')}
          />
        )}
      </Loaded>
    </Stack>
  );
}
