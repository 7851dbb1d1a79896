/*
 * Adds the benefit plan and enrolment requests to the shared `Requests` interface by declaration
 * merging. The plans' requests are generated by `RecordRequests`, the enrolments' written out.
 */
import type { OfTenant, RecordRequests } from '../requests.ts';
import type { BenefitEnrolment, BenefitPlan } from './benefit.ts';

type Plans = RecordRequests<{
  path: '/hr-payroll/benefit-plans';
  id: 'planId';
  row: BenefitPlan;
  list: 'plans?';
  query: OfTenant;
  body: OfTenant & Omit<BenefitPlan, 'planId'>;
  omit: 'read' | 'update' | 'delete';
}>;

declare module '#contract/requests.ts' {
  interface Requests extends Plans {
    'GET /hr-payroll/benefit-enrolments': { query: OfTenant; reply: { enrolments?: BenefitEnrolment[] } };
    'POST /hr-payroll/benefit-enrolments': {
      /**
       * The plan's name, its type and the status are not part of what is sent.
       */
      body: OfTenant & Pick<BenefitEnrolment, 'employeeId' | 'planId' | 'effectiveDate' | 'dependants'>;
    };
    'POST /hr-payroll/benefit-enrolments/:enrolmentId/end': { body: OfTenant; own: true };
  }
}
