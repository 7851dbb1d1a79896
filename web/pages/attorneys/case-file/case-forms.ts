/*
 * Maps the form names used by the case file's buttons to the functions that open them. Since this
 * module imports all the form modules, case-actions loads it on demand.
 */
import type { MatterPack } from '#contract/attorneys/case-records.ts';
import { openFieldLog } from '../field-log/log-drawer.tsx';
import {
  openExpenseForm,
  openPaymentLinkForm,
  openRetainerForm,
  openTimeForm,
  openTrustForm,
} from './money/money-forms.tsx';
import {
  openAssignmentForm,
  openEngagementForm,
  openPartyLinkForm,
  openStatusForm,
  openWallForm,
} from './overview/overview-forms.tsx';
import { openDocumentForm, openFilingForm } from './papers/paper-forms.tsx';
import { openProceedingForm } from './proceedings/proceeding-forms.tsx';
import { openComplianceForm, openLitigationForm } from './profiles/profile-forms.tsx';

/**
 * The keys are the names passed to formAction, so renaming one means changing its callers too.
 * Partial makes the type admit that a name may have no form.
 */
const CASE_FORMS: Partial<Record<string, (pack: MatterPack) => unknown>> = {
  status: openStatusForm,
  engagement: openEngagementForm,
  assignment: openAssignmentForm,
  'ethical-wall': openWallForm,
  'matter-party': openPartyLinkForm,
  litigation: openLitigationForm,
  compliance: openComplianceForm,
  filing: openFilingForm,
  document: openDocumentForm,
  hearing: openProceedingForm,
  // The field log takes ids and display options instead of the pack, so this entry adapts the
  // call.
  activity: ({ detail: { matterId, clientId } }) =>
    openFieldLog({ matterId, clientId, showManual: true, hideFileIdentity: true }),
  time: openTimeForm,
  expense: openExpenseForm,
  trust: openTrustForm,
  'payment-link': openPaymentLinkForm,
  recurring: openRetainerForm,
};

export function openCaseForm(form: string, pack: MatterPack): void {
  // A name without an entry is ignored silently. The opener's result is not passed on, so callers
  // cannot wait for the form to close.
  CASE_FORMS[form]?.(pack);
}
