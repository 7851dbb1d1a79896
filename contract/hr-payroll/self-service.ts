import type { Employee } from './employee.ts';
import type { LeaveBalance, LeaveRequest, ServedLeave } from './leave.ts';

export interface SelfProfile {
  employee: Employee;
  managerName?: string;
  companyName?: string;
  tenantId?: string;
  userId?: string;
  /** True for the token with which HR looks at the portal. */
  readOnly?: boolean;
}

/** The employee's record can also be the reply itself, and some facts go by two names. */
export type SelfReply = OwnRecord & {
  employee?: OwnRecord;
  tenantName?: string;
  readOnly?: boolean;
};

type OwnRecord = Partial<Employee> & {
  displayName?: string;
  employeeNo?: string;
  managerName?: string;
  companyName?: string;
  tenantId?: string;
  portalUserId?: string;
};

export interface SelfLeave {
  leaveRequests?: LeaveRequest[];
  balance?: Partial<LeaveBalance>;
}

/** The balance can also stand in the reply itself. */
export type LeaveReply = Pick<SelfLeave, 'balance'> &
  Partial<LeaveBalance> & { leaveRequests?: ServedLeave[]; annualBalance?: number };
