import type { OfTenant } from '../requests.ts';
import type { Employee } from './employee.ts';

/** All that a member outside HR is told of a colleague. */
type DirectoryEntry = Pick<
  Employee,
  'employeeId' | 'userId' | 'fullName' | 'email' | 'phone' | 'jobTitle' | 'department'
>;

declare module '#contract/requests.ts' {
  interface Requests {
    'GET /hr-payroll/employees': {
      query: OfTenant & { limit?: number };
      reply: DirectoryEntry[] | Partial<Record<'employees' | 'items' | 'data', DirectoryEntry[]>>;
    };
  }
}
