/*
 * Builds the menu entries for a candidate: one list of things to do and one of stages to move to.
 * Each entry closes over the candidate it was built for, so the lists must be rebuilt when that
 * record changes. Rejecting and changing stage both go through moveCandidate.
 */
import { CalendarPlus, FileCheck, Pencil, UserX } from 'lucide-preact';
import type { ServedCandidate } from '#contract/recruiting/candidate-requests.ts';
import { lang } from '#core/language.ts';
import type { Action } from '#ui/actions/menu.tsx';
import { WORDS } from '#ui/common-words.ts';
import { present } from '#ui/present.ts';
import { openCreateInterview } from '../interviews/interview-dialog.tsx';
import { openCreateOffer } from '../offers/offer-dialog.tsx';
import { STAGES } from '../recruiting-terms.ts';
import { editCandidate } from './candidate-dialogs.tsx';
import { moveCandidate } from './move-candidate.ts';

export function candidateActions(candidate: ServedCandidate): Action[] {
  // A hired or rejected candidate is not offered Reject; the other three actions stay available.
  const isDecided = candidate.stage === 'hired' || candidate.stage === 'rejected';
  // The reject entry is false for a decided candidate, and present turns the list with that gap
  // into plain actions.
  return present<Action>([
    { label: WORDS.edit(), icon: Pencil, run: () => editCandidate(candidate) },
    {
      label: lang('Schedule interview', 'Panga usaili'),
      icon: CalendarPlus,
      run: () => openCreateInterview(candidate),
    },
    { label: lang('Create offer', 'Unda ofa'), icon: FileCheck, run: () => openCreateOffer(candidate) },
    !isDecided && {
      label: WORDS.reject(),
      icon: UserX,
      danger: true,
      run: () => moveCandidate(candidate.candidateId, 'rejected'),
    },
  ]);
}

export function stageChoices({ candidateId, stage }: ServedCandidate): Action[] {
  // The current stage stays in the list and is marked as checked, so the menu also shows where the
  // candidate stands.
  return STAGES.options().map(({ value, label }) => ({
    label,
    checked: value === stage,
    run: () => moveCandidate(candidateId, value),
  }));
}
