/*
 * Creates the shared client for HR requests and tells it which data to read again after which
 * write. Each key under `changes` is a path that is written to, and its list names the paths to
 * refresh: a leave request also touches the leave balances, and a lifecycle journey refreshes the
 * tasks. An empty list asks for no refresh. When a write begins to affect a further list, add that
 * list to its entry, or screens may go on showing older data.
 */
import { createModuleData } from '#core/requests/module-data.ts';
import { tenantId } from '#core/session/session-store.ts';

/** HR's requests. A write that changes one list alone does not have the whole staff read again. */
export const hrData = createModuleData({
  // A function rather than a fixed object, so the tenant is not frozen at import, when nobody may
  // have signed in yet.
  supplies: () => ({ tenantId: tenantId() }),
  changes: {
    '/hr-payroll/payroll-runs': ['/hr-payroll/payroll-runs', '/hr-payroll/remittance-calendar'],
    '/hr-payroll/attendance': ['/hr-payroll/attendance'],
    '/hr-payroll/timesheets': ['/hr-payroll/timesheets'],
    '/hr-payroll/leave-requests': ['/hr-payroll/leave-requests', '/hr-payroll/leave-balances'],
    '/hr-payroll/expense-claims': ['/hr-payroll/expense-claims'],
    '/hr-payroll/cases': ['/hr-payroll/cases'],
    '/hr-payroll/goals': ['/hr-payroll/goals'],
    '/hr-payroll/surveys': ['/hr-payroll/surveys'],
    '/hr-payroll/benefit-plans': ['/hr-payroll/benefit-plans'],
    '/hr-payroll/benefit-enrolments': ['/hr-payroll/benefit-enrolments'],
    '/hr-payroll/lifecycle-journeys': ['/hr-payroll/lifecycle-tasks'],
    '/hr-payroll/lifecycle-tasks': ['/hr-payroll/lifecycle-tasks'],
    '/hr-payroll/departments': ['/hr-payroll/departments'],
    '/hr-payroll/job-titles': ['/hr-payroll/job-titles'],
    '/hr-payroll/requisitions': ['/hr-payroll/requisitions', '/hr-payroll/candidates'],
    '/hr-payroll/candidates': ['/hr-payroll/candidates'],
    // A hire may make an employee and fill the job.
    '/hr-payroll/candidates/:candidateId/stage': ['/hr-payroll'],
    '/hr-payroll/application-forms': ['/hr-payroll/application-forms'],
    '/hr-payroll/pipelines': ['/hr-payroll/pipelines'],
    '/hr-payroll/scorecards': ['/hr-payroll/scorecards'],
    '/hr-payroll/visas': ['/hr-payroll/visas'],
    '/hr-payroll/recruiting': ['/hr-payroll/recruiting'],
    '/hr-payroll/integrations': ['/hr-payroll/integrations'],
    '/ai-agent/recruiting': [],
    // Their replies tell the new state.
    '/hr-payroll/notification-settings': [],
    '/hr-payroll/payroll-settings': [],
    '/hr-payroll/statutory': [],
  },
});
