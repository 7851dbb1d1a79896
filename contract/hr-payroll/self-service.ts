import type { Employee } from './employee.ts';
import type { LeaveBalance, LeaveRequest } from './leave.ts';

export interface SelfProfile {
  employee: Employee;
  managerName?: string;
  companyName?: string;
  tenantId?: string;
  userId?: string;
  /** True for the token with which HR looks at the portal. */
  readOnly?: boolean;
}

export interface SelfLeave {
  leaveRequests?: LeaveRequest[];
  balance?: LeaveBalance;
}
