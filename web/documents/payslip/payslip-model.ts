export interface PayslipItem {
  label: string;
  amount: number | null | undefined;
  /** Listed even when it is zero, as the basic salary is. */
  always?: boolean;
}

export interface PayslipEmployee {
  fullName?: string;
  employeeNumber?: string;
  taxId?: string;
  nssfMemberNumber?: string;
  wcfMemberNumber?: string;
  nationalId?: string;
  department?: string;
  designation?: string;
  bankName?: string;
  bankAccountNumber?: string;
  paymentMethod?: string;
}

export interface PayslipModel {
  tenantId?: string;
  /** A portal's own token, with which the employer's letterhead is read. */
  authToken?: string;
  companyName?: string;
  runNumber?: string;
  period?: string;
  payDate?: string;
  signatoryUserId?: string;
  signatoryName?: string;
  signatoryRole?: string;
  employee: PayslipEmployee;
  earnings: PayslipItem[];
  deductions: PayslipItem[];
  gross: number;
  net: number;
  currency?: string;
  /** Why this pays nobody, such as "Draft". It is printed across the page, which then carries no signature or seal. */
  voidMark?: string;
}
