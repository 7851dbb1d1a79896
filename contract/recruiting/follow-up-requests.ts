import type { OfTenant } from '../requests.ts';
import type { RecruitingTask } from './task.ts';
import type { Visa } from './visa.ts';

/** A visa as a server gives it: it may lack whatever was left empty. */
export type ServedVisa = Pick<Visa, 'visaId'> & Partial<Visa>;

type VisaFields = Omit<Visa, 'visaId'>;

declare module '#contract/requests.ts' {
  interface Requests {
    'GET /hr-payroll/visas': { query: OfTenant; reply: { visas?: ServedVisa[]; items?: ServedVisa[] } };
    'POST /hr-payroll/visas': { body: OfTenant & VisaFields & { createdByUserId: string } };
    /** What is empty is left out, unless it clears a stored value. */
    'PATCH /hr-payroll/visas/:visaId': { body: OfTenant & (VisaFields | Pick<Visa, 'status'>) };
    'DELETE /hr-payroll/visas/:visaId': { query: OfTenant; own: true };

    'GET /hr-payroll/recruiting/tasks': { query: OfTenant; reply: { tasks?: RecruitingTask[] }; own: true };
    'POST /hr-payroll/recruiting/tasks': {
      body: OfTenant & Pick<RecruitingTask, 'title' | 'dueDate' | 'assignedToUserId'>;
    };
    'PATCH /hr-payroll/recruiting/tasks/:taskId': { body: OfTenant & Pick<RecruitingTask, 'status'>; own: true };
  }
}
