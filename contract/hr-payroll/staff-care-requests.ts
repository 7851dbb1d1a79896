import type { OfTenant } from '../requests.ts';
import type { CheckIn, Goal } from './goal.ts';
import type { CaseInput, CaseStatus, HelpdeskCase } from './helpdesk-case.ts';
import type { Survey, SurveyResponse } from './survey.ts';

type MadeBy = { createdByUserId: string };

declare module '#contract/requests.ts' {
  interface Requests {
    'GET /hr-payroll/cases': { query: OfTenant & { status?: CaseStatus }; reply: { cases?: HelpdeskCase[] } };
    'POST /hr-payroll/cases': { body: OfTenant & CaseInput & MadeBy & { employeeId: string } };
    'POST /hr-payroll/cases/:caseId/status': { body: OfTenant & { status: CaseStatus }; own: true };

    'GET /hr-payroll/goals': { query: OfTenant & { employeeId?: string }; reply: { goals?: Goal[] } };
    'POST /hr-payroll/goals': {
      body: OfTenant &
        MadeBy &
        Pick<Goal, 'employeeId' | 'title' | 'category' | 'metric' | 'dueDate' | 'target' | 'current'> & {
          progress?: number;
        };
    };
    'PATCH /hr-payroll/goals/:goalId': { body: OfTenant & CheckIn };
    'DELETE /hr-payroll/goals/:goalId': { query: OfTenant; own: true };

    'GET /hr-payroll/surveys': { query: OfTenant; reply: { surveys?: Survey[] } };
    'POST /hr-payroll/surveys': { body: OfTenant & Pick<Survey, 'title' | 'type'> & MadeBy };
    'POST /hr-payroll/surveys/:surveyId/responses': { body: OfTenant & SurveyResponse };
    'POST /hr-payroll/surveys/:surveyId/close': { body: OfTenant; own: true };
  }
}
