/*
 * Shows an employee's record as three cards of labelled facts: employment, pay and statutory, and
 * personal. Nothing is fetched or changed here: the record comes in as a prop, with the manager's
 * and branch's names beside it, already looked up by the caller. Coded values such as gender or
 * employment type pass through vocabularies that turn a key into a label, while dates, money and
 * phone numbers go through shared formatters. The vocabularies declared here are exported, so
 * other screens can use the same keys and words.
 */
import type { Employee } from '#contract/hr-payroll/employee.ts';
import { formatPhone } from '#contract/phone-number.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { formatCalendarDate } from '#core/time/dates.ts';
import { WORDS } from '#ui/common-words.ts';
import { Card } from '#ui/display/card.tsx';
import { Facts } from '#ui/display/facts.tsx';
import { vocabulary } from '#ui/vocabulary.ts';
import { titleOf } from './people.ts';
import { employmentTypes } from './terms.ts';

/**
 * Each key is the value that an employee record carries; its pair holds the English label, then
 * the Swahili one. Renaming a key would leave records with the old value unmatched.
 */
export const genders = vocabulary({ female: ['Female', 'Mwanamke'], male: ['Male', 'Mwanaume'] });

export const maritalStatuses = vocabulary({
  single: ['Single', 'Hajaoa/Hajaolewa'],
  married: ['Married', 'Ameoa/Ameolewa'],
  divorced: ['Divorced', 'Mtalaka'],
  widowed: ['Widowed', 'Mjane/Mgane'],
});

/**
 * The pay card falls back to `monthly` for a record without a frequency, so that key has to stay.
 * The frequency does not alter the base salary's label, which says "a month" whichever one
 * applies.
 */
export const payFrequencies = vocabulary({
  monthly: ['Monthly', 'Kila mwezi'],
  biweekly: ['Every two weeks', 'Kila wiki mbili'],
  weekly: ['Weekly', 'Kila wiki'],
});

interface EmployeeFactsProps {
  employee: Employee;
  /**
   * Must be passed even when it is undefined, so a caller cannot forget it by accident.
   */
  managerName: string | undefined;
  /**
   * When undefined, the whole row is dropped, because its entry in the list becomes `false`. An
   * empty string is not undefined and still adds the row.
   */
  branchName?: string | undefined;
}

/** An employee's whole record, as HR and the employee both see it. */
export function EmployeeFacts({ employee, managerName, branchName }: EmployeeFactsProps) {
  // An unset flag reads as No, just as `false` does. For NHIF the answer is then joined with the
  // member number.
  const yesOrNo = (flag: boolean | undefined) => (flag ? WORDS.yes() : WORDS.no());
  return (
    <>
      <Card title={lang('Employment', 'Ajira')}>
        <Facts
          facts={[
            { label: lang('Employee Number', 'Namba ya Mfanyakazi'), value: employee.employeeNumber },
            { label: WORDS.department(), value: employee.department },
            { label: lang('Job Title', 'Cheo'), value: titleOf(employee) },
            branchName !== undefined && { label: WORDS.branch(), value: branchName },
            { label: lang('Reports To', 'Anaripoti Kwa'), value: managerName },
            { label: lang('Employment Type', 'Aina ya Ajira'), value: employmentTypes.label(employee.employmentType) },
            { label: lang('Hire Date', 'Tarehe ya Kuajiriwa'), value: formatCalendarDate(employee.hiredAt) },
            { label: lang('Contract End', 'Mwisho wa Mkataba'), value: formatCalendarDate(employee.contractEndDate) },
          ]}
        />
      </Card>
      <Card title={lang('Pay and statutory', 'Mshahara na makato ya kisheria')}>
        <Facts
          facts={[
            {
              label: lang('Base Salary', 'Mshahara wa Msingi'),
              value: formatMoney(employee.baseSalary) + lang(' a month', ' kwa mwezi'),
            },
            {
              label: lang('Pay Frequency', 'Mzunguko wa Malipo'),
              value: payFrequencies.label(employee.paymentFrequency || 'monthly'),
            },
            { label: lang('Bank', 'Benki'), value: dotted(employee.bankName, employee.bankAccountNumber) },
            {
              label: lang('Mobile Money', 'Pesa kwa Simu'),
              value: dotted(employee.mobileMoneyProvider, employee.mobileMoneyNumber),
            },
            { label: 'TIN', value: employee.taxId },
            { label: 'NSSF', value: employee.nssfMemberNumber },
            { label: 'WCF', value: employee.wcfMemberNumber },
            { label: 'NHIF', value: dotted(yesOrNo(employee.nhifMember), employee.nhifMemberNumber) },
            { label: 'HESLB', value: yesOrNo(employee.heslbBeneficiary) },
          ]}
        />
      </Card>
      <Card title={lang('Personal', 'Taarifa binafsi')}>
        <Facts
          facts={[
            { label: WORDS.phone(), value: formatPhone(employee.phone) },
            { label: WORDS.email(), value: employee.email },
            { label: lang('National ID (NIDA)', 'Kitambulisho cha Taifa (NIDA)'), value: employee.nationalId },
            { label: lang('Date of Birth', 'Tarehe ya Kuzaliwa'), value: formatCalendarDate(employee.dateOfBirth) },
            { label: lang('Gender', 'Jinsia'), value: genders.label(employee.gender) },
            { label: lang('Marital Status', 'Hali ya Ndoa'), value: maritalStatuses.label(employee.maritalStatus) },
            { label: WORDS.address(), value: employee.physicalAddress },
            {
              label: lang('Emergency Contact', 'Mtu wa Dharura'),
              value: dotted(employee.emergencyContactName, employee.emergencyContactPhone),
            },
          ]}
        />
      </Card>
    </>
  );
}
