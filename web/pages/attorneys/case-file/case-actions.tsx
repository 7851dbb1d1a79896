/*
 * Builds the buttons used around a case file: the primary one of a tab, the one in an empty tab,
 * and publishing to the client. The role, the tab and what the file already holds decide the
 * primary button, and pressing it loads the case forms and opens one by name.
 */
import type { MatterPack } from '#contract/attorneys/case-records.ts';
import { lang } from '#core/language.ts';
import type { Result } from '#core/requests/request.ts';
import { ActionButtons } from '#ui/actions/action-buttons.tsx';
import type { Action } from '#ui/actions/menu.tsx';
import { runRequest } from '#ui/actions/run-request.ts';
import { EmptyState } from '#ui/feedback/empty-state.tsx';
import { forDialog } from '#ui/overlay/open-dialog.tsx';
import { roleView } from '../access.ts';
import { firmFailure } from '../firm-failures.ts';
import { type CaseFileState, matterPrimaryCta } from '../roles/calls-to-action.ts';
import { hasComplianceDetails, hasCourtDetails } from './profiles/profile-details.ts';

export interface TabProps {
  pack: MatterPack;
}

const forms = () => import('./case-forms.ts');

/**
 * The form name must be a key of CASE_FORMS, as an unknown one opens nothing. The forms load on
 * the first press.
 */
export function formAction(label: string, form: string, pack: MatterPack): Action {
  return { label, run: async () => (await forDialog(forms()))?.openCaseForm(form, pack) };
}

/**
 * Reduces the pack to three yes-or-no answers, the part of it that matterPrimaryCta gets to see.
 */
export function fileState({ engagements = [], litigation, compliance }: MatterPack): CaseFileState {
  return {
    hasEngagement: engagements.length > 0,
    hasLitigation: hasCourtDetails(litigation),
    hasCompliance: hasComplianceDetails(compliance),
  };
}

/** The tab's primary button, if the member's role has one there. */
export function tabAction(tab: string, pack: MatterPack): Action | undefined {
  const cta = matterPrimaryCta(roleView.value, tab, fileState(pack));
  return cta && formAction(lang(...cta.label), cta.form, pack);
}

export function EmptyTab({ pack, tab, children }: TabProps & { tab: string; children: string }) {
  // Uses the same rule as the drawer's header, so both offer the same action; without one, the
  // empty state shows its text alone.
  const action = tabAction(tab, pack);
  return <EmptyState action={action && <ActionButtons actions={[action]} />}>{children}</EmptyState>;
}

export function publishAction(request: () => Promise<Result>): Action {
  return {
    label: lang('Publish to client', 'Chapisha kwa mteja'),
    // The request is passed in unsent, so that it can wait for the confirmation.
    run: () =>
      runRequest({
        confirm: lang('Publish to client? This cannot be undone.', 'Chapisha kwa mteja? Hili haliwezi kutenduliwa.'),
        request,
        success: lang('Published to client', 'Imechapishwa kwa mteja'),
        failure: firmFailure(),
      }),
  };
}

export const onPortal = () => lang('On portal', 'Kwenye portal');
