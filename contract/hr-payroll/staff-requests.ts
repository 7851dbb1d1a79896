import type { PerBranch, OfTenant } from '../requests.ts';
import type { JourneyType, LifecycleTask } from './checklist.ts';
import type { Department, DepartmentInput, JobTitle } from './department.ts';
import type { Employee, EmployeeInput } from './employee.ts';
import type { FinalSettlement, SettlementInput } from './final-settlement.ts';

/** All that a member outside HR is told of a colleague. */
type DirectoryEntry = Pick<
  Employee,
  'employeeId' | 'userId' | 'fullName' | 'email' | 'phone' | 'jobTitle' | 'department'
>;

/** HR is told the rest, too, as far as it has been filled in. */
export type ServedEmployee = DirectoryEntry & Partial<Employee>;

export type ServedSettlement = Omit<FinalSettlement, 'notes'> & { notes?: string[] };

type MadeBy = { createdByUserId: string };

declare module '#contract/requests.ts' {
  interface Requests {
    'GET /hr-payroll/employees': {
      query: OfTenant & PerBranch & { limit?: number };
      reply: ServedEmployee[] | Partial<Record<'employees' | 'items' | 'data', ServedEmployee[]>>;
    };
    'POST /hr-payroll/employees': {
      body: OfTenant & EmployeeInput & MadeBy;
      reply: ServedEmployee | { employee: ServedEmployee };
    };
    /**
     * Changes only what is sent. A new salary comes with whoever set it.
     *
     * Production: HR decides on a login only while its one role is `employee`, with no ticked module, no role in the
     * hotel or the fleet, no event and no web hosting. With a corrected e-mail such a login goes over to the new address,
     * and its sessions and password end. `terminated` empties its `moduleAccess`, and `active` removes that again. A
     * session that a code opened ends with the phone or e-mail that received the code.
     */
    'PUT /hr-payroll/employees/:employeeId': {
      body: OfTenant & Partial<EmployeeInput & MadeBy>;
      reply: { photoUrl?: string };
    };
    /**
     * Production: refuses an employee with a payslip in a month's last paid run, also while that run is cancelled. Else a
     * correction of that month would leave their wages out.
     */
    'DELETE /hr-payroll/employees/:employeeId': {};
    'POST /hr-payroll/employees/:employeeId/final-settlement': {
      body: OfTenant & Partial<SettlementInput> & Required<Pick<SettlementInput, 'reason' | 'terminationDate'>>;
      reply: ServedSettlement;
    };

    /** By e-mail and, where there is a phone number, by SMS. Only some servers tell whether the SMS went. */
    'POST /hr-payroll/employees/:employeeId/portal-invite': {
      body: OfTenant;
      reply: { sms?: boolean };
      sends: true;
    };
    'POST /hr-payroll/employees/:employeeId/portal-session': { body: OfTenant; reply: { token?: string } };
    /** Links a login to the employee, through their `userId`. */
    'POST /hr-payroll/employees/:employeeId/portal-login': { body: OfTenant; own: true };

    'GET /hr-payroll/departments': { query: OfTenant; reply: { departments?: Department[] } };
    'POST /hr-payroll/departments': {
      body: OfTenant & (DepartmentInput | ({ name: string } & Partial<MadeBy>));
      reply: Department | { department: Department };
    };
    'PUT /hr-payroll/departments/:departmentId': { body: OfTenant & DepartmentInput };
    'DELETE /hr-payroll/departments/:departmentId': {};
    'GET /hr-payroll/job-titles': { query: OfTenant; reply: { jobTitles?: JobTitle[] } };
    'POST /hr-payroll/job-titles': { body: OfTenant & { name: string }; reply: JobTitle };
    'PUT /hr-payroll/job-titles/:jobTitleId': { body: OfTenant & { name: string } };
    'DELETE /hr-payroll/job-titles/:jobTitleId': { query: OfTenant };

    'GET /hr-payroll/lifecycle-tasks': {
      query: OfTenant & { employeeId: string; journeyType: JourneyType };
      reply: { tasks?: LifecycleTask[] };
    };
    'POST /hr-payroll/lifecycle-journeys': { body: OfTenant & { employeeId: string; journeyType: JourneyType } };
    'POST /hr-payroll/lifecycle-tasks/:taskId/status': {
      body: OfTenant & { status: LifecycleTask['status']; completedByUserId: string };
    };
  }
}
