/*
 * Adds the requests that create departments and job titles to `Requests`. A new department may
 * come back bare or wrapped in `department`.
 */
import type { OfTenant } from '../requests.ts';
import type { Department, JobTitle } from './department.ts';

declare module '#contract/requests.ts' {
  interface Requests {
    'POST /hr-payroll/departments': {
      body: OfTenant & { name: string; createdByUserId: string };
      reply: Department | { department: Department };
    };
    'POST /hr-payroll/job-titles': { body: OfTenant & { name: string }; reply: JobTitle };
  }
}
