/*
 * Gathers functions from several folders into one flat set of exports, mostly under aliases, so a
 * caller depends on the alias and not on where the function lives. The one piece of logic here is
 * openFlow, which turns a text key into a scheme form or an action of the current page.
 */
import { ACTION_TYPES } from '#contract/farming/scheme.ts';
import { pageActions } from '#shell/current-page.ts';
import { startSchemeForm } from './scheme/forms/open-form.ts';

export { chooseMode as setCfMode, chooseSection as cfSwitchTab } from '#shell/sections/section-navigation.ts';
export { openDashboard as fmOpenDashboard, printEntity as fmPrintEntity } from './dashboards/open-dashboard.ts';
export {
  openAdvanceForm as cfExtOpenNewAdvanceFor,
  openCustomFields as cfExtOpenCustomFields,
  openGroup as cfExtOpenGroupDetail,
  openLogWork as cfExtOpenLogWork,
  openNewExpenseGroup as cfExtOpenNewExpenseGroup,
  openNewJob as cfExtOpenNewPieceRate,
  openNewProject as cfExtOpenNewProject,
  openWeeklyRun as cfExtOpenWeeklyRun,
  openWorker as cfExtOpenWorkerDetail,
} from './labour/open.ts';
export { openFarmMap as cfFarmMapOpen } from './map/open.ts';
export {
  autoPlanPlot as fmAutoplanPlot,
  setActivityStatus as fmSetActivityStatus,
} from './manage/activities/activity-changes.ts';
export { openEntity as fmOpenEntity } from './manage/open.ts';
export {
  markActivityPaid as fmMarkActivityPaid,
  markAllReadyPaid as fmMarkAllDonePaid,
  markExpensePaid as fmMarkExpensePaid,
} from './manage/payments/mark-paid.ts';
export {
  approveActivityPaymentRequest as cfApproveActivityPaymentRequest,
  approveExpensePaymentRequest as cfApproveExpensePaymentRequest,
  approvePaidActivityChange as cfApprovePaidActivityChange,
} from './oversight/approve.ts';
export { openAuditDrawer as fmOpenAuditDrawer } from './oversight/audit-drawer.tsx';
export { openArea, setRole } from './scheme/dashboard/workspace-view.ts';
export { runTrace } from './scheme/trace/trace-search.tsx';
export {
  assignFarmingRole as cfAssignFarmingRole,
  toggleSecurityFlag as cfToggleSecurityFlag,
} from './settings/security-changes.ts';

export const VEXLA_MODULE = 'contract-farming';

export function openFlow(key: string): unknown {
  // Scheme forms win over page actions when both know the key. The search also narrows the plain
  // string to an ActionType, because it returns the typed list member. A key known to neither side
  // gives undefined without an error.
  const actionType = ACTION_TYPES.find((type) => type === key);
  return actionType ? startSchemeForm(actionType) : pageActions.value.get(key)?.run();
}
