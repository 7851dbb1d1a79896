/*
 * Holds the employee form's blank values and its four groups of fields: employment, personal,
 * payment and statutory. Each group writes to the same set of form fields, so a choice in one can
 * change a hint in another, as the pay frequency does for the base salary. Hints also name
 * processed payroll months that a changed hire date or last day touches. The branches and
 * employees are read from shared resources without being loaded here, so the caller has to load
 * them first.
 */
import { addDays, today } from '#contract/calendar-day.ts';
import { activeLocations } from '#contract/company/location.ts';
import { hasLeft } from '#contract/hr-payroll/earned-salary.ts';
import type { EmployeeInput } from '#contract/hr-payroll/employee.ts';
import { lang } from '#core/language.ts';
import { branches } from '#core/session/locations.ts';
import { hasBranchChoice } from '#features/branch-select.tsx';
import { genders, maritalStatuses, payFrequencies } from '#features/hr/employee-facts.tsx';
import { DepartmentField, JobTitleField } from '#features/hr/people-fields.tsx';
import { employees, jobAndNumber } from '#features/hr/people.ts';
import { employeeStatuses, employmentTypes, salaryHint } from '#features/hr/terms.ts';
import { WORDS } from '#ui/common-words.ts';
import { DateField } from '#ui/form/date-field.tsx';
import type { Field, Fields } from '#ui/form/field.ts';
import { FieldSet } from '#ui/form/form-layout.tsx';
import { MoneyField } from '#ui/form/number-field.tsx';
import { SelectField } from '#ui/form/select-field.tsx';
import { SuggestField } from '#ui/form/suggest-field.tsx';
import { TextField } from '#ui/form/text-field.tsx';
import { CheckboxField } from '#ui/form/tick-field.tsx';
import { processedText } from '../payroll/payroll-data.ts';

/**
 * Required makes each input field mandatory, so a field added to the contract does not compile
 * until BLANK_EMPLOYEE has a value for it.
 */
export type EmployeeValues = Required<EmployeeInput>;

/**
 * Serves as the start of a new employee and as the list of names that the editor copies from a
 * stored one. The value's type matters too: '' suits the text, date and select fields, 0 the
 * salary and false the tick boxes.
 */
export const BLANK_EMPLOYEE: EmployeeValues = {
  fullName: '',
  employeeNumber: '',
  department: '',
  jobTitle: '',
  baseSalary: 0,
  status: 'active',
  managerId: '',
  photoUrl: '',
  email: '',
  phone: '',
  nationalId: '',
  paymentFrequency: 'monthly',
  physicalAddress: '',
  dateOfBirth: '',
  gender: '',
  maritalStatus: '',
  employmentType: '',
  hiredAt: '',
  contractEndDate: '',
  bankName: '',
  bankAccountNumber: '',
  bankAccountName: '',
  mobileMoneyProvider: '',
  mobileMoneyNumber: '',
  taxId: '',
  nssfMemberNumber: '',
  wcfMemberNumber: '',
  nhifMember: false,
  nhifMemberNumber: '',
  heslbBeneficiary: false,
  emergencyContactName: '',
  emergencyContactPhone: '',
  branchId: '',
};

/**
 * The name is both value and label, so what is stored is the text that was shown.
 */
const BANKS = ['CRDB Bank', 'NMB Bank', 'NBC Bank', 'Stanbic Bank', 'Exim Bank', 'Equity Bank', 'Azania Bank'].map(
  (name) => ({ value: name, label: name }),
);
const WALLETS = ['M-Pesa', 'Mixx by Yas', 'Airtel Money', 'HaloPesa', 'T-Pesa'];

interface FieldsProps {
  fields: Fields<EmployeeValues>;
}

/**
 * Its '' equals the blank value of the fields that offer it, so an untouched field shows this
 * entry and choosing it clears an earlier choice.
 */
const none = () => ({ value: '', label: lang('— None —', '— Hakuna —') });

/** The site or office whose books bear the pay. A company with a single branch is not asked. */
function BranchField({ field }: { field: Field<string> }) {
  // Nothing is drawn without a branch choice, but the form value stays as it is and is still part
  // of what gets submitted.
  if (!hasBranchChoice()) return null;
  const open = activeLocations(branches.data ?? []);
  // Keeps the selected branch in the list when it is not among the active ones, since the select
  // would otherwise have no entry for it. With A and B active and C selected, the options are
  // none, A, B and C; once A is chosen, C drops out. An unknown id adds nothing.
  const own =
    branches.data?.filter(
      ({ branchId }) => branchId === field.value && !open.some((one) => one.branchId === branchId),
    ) ?? [];
  return (
    <SelectField
      label={WORDS.branch()}
      field={field}
      options={[none(), ...[...open, ...own].map(({ branchId, name }) => ({ value: branchId, label: name }))]}
      hint={
        field.value && lang("This branch's costs include the salary.", 'Gharama za tawi hili zinajumuisha mshahara.')
      }
    />
  );
}

/**
 * Names the processed months that lack the days of somebody who is entered late. A corrected date concerns only the days
 * between the two; without an earlier one, those of its own month.
 */
function missedDaysText(hiredAt: string, before: string | undefined): string {
  // An empty or unchanged date has no days to report.
  if (!hiredAt || hiredAt === before) return '';
  // Undefined stands for a new employee, for whom every day from the hire date to today may have
  // been missed. An existing employee without a hire date passes '' instead and goes on below.
  if (before === undefined) return processedText(hiredAt, today());
  // ISO dates sort as text in calendar order, so it does not matter whether the date moved
  // forwards or back. An empty earlier date is replaced by the new one, which makes both ends
  // equal.
  const [from = '', next = ''] = [before || hiredAt, hiredAt].toSorted();
  // The later date itself is left out, being a working day under both dates: moving from
  // 2025-03-20 to 2025-03-10 asks about 10 to 19 March. With equal ends the single day is used,
  // because subtracting one would put the end before the start.
  return processedText(from, from === next ? from : addDays(next, -1));
}

/**
 * An undefined employeeId means a new employee. That difference also reaches the hire date's hint,
 * which passes undefined for a new employee and '' for a stored one without a date.
 */
export function EmploymentFields({ fields, employeeId }: FieldsProps & { employeeId: string | undefined }) {
  // A failed load leaves the manager list short or empty, so the field says why.
  const listFailed = employees.state.value.status === 'failed';
  // Leaves the employee out of their own list of managers; for a new one nobody is left out. The
  // label falls back from name to number to id, and an empty string counts as absent.
  const managers = (employees.data ?? [])
    .filter((colleague) => colleague.employeeId !== employeeId)
    .map((colleague) => ({
      value: colleague.employeeId,
      label: colleague.fullName || colleague.employeeNumber || colleague.employeeId,
      sub: jobAndNumber(colleague),
    }));
  const lastDay = fields.contractEndDate.value;
  // Taken from the loaded list and not from the form, so that the hints compare the typed dates
  // with the saved ones.
  const stored = employees.data?.find((employee) => employee.employeeId === employeeId);
  // True only when an existing employee has a filled-in last day that differs from the saved one.
  // The hint then asks about processed months from the following day on: a last day of 2025-03-10
  // gives the range from 2025-03-11 to today.
  const isCorrected = stored && lastDay && lastDay !== stored.contractEndDate;
  return (
    <FieldSet legend={lang('Employment', 'Ajira')} columns={3}>
      <TextField
        label={lang('Full Name', 'Jina Kamili')}
        field={fields.fullName}
        required={lang('Full name is required.', 'Jina kamili linahitajika.')}
      />
      <TextField label={lang('Employee Number', 'Namba ya Mfanyakazi')} field={fields.employeeNumber} />
      <MoneyField
        label={lang('Base Salary', 'Mshahara wa Msingi')}
        field={fields.baseSalary}
        hint={salaryHint(fields.paymentFrequency.value)}
      />
      <DepartmentField field={fields.department} />
      <JobTitleField field={fields.jobTitle} />
      <BranchField field={fields.branchId} />
      <SelectField
        label={lang('Reports To', 'Anaripoti Kwa')}
        field={fields.managerId}
        options={[none(), ...managers]}
        hint={listFailed ? lang('Could not load the employees.', 'Imeshindwa kupakia wafanyakazi.') : undefined}
      />
      <SelectField
        label={lang('Employment Type', 'Aina ya Ajira')}
        field={fields.employmentType}
        options={[none(), ...employmentTypes.options()]}
      />
      <DateField
        label={lang('Hire Date', 'Tarehe ya Kuajiriwa')}
        field={fields.hiredAt}
        hint={missedDaysText(fields.hiredAt.value, employeeId && (stored?.hiredAt ?? ''))}
      />
      <DateField
        label={lang('Contract End', 'Mwisho wa Mkataba')}
        field={fields.contractEndDate}
        min={fields.hiredAt.value}
        hint={
          (hasLeft({ status: fields.status.value }) || fields.contractEndDate.value) && (
            <>
              {lang('The last month is paid up to this day.', 'Mwezi wa mwisho unalipwa hadi siku hii.')}{' '}
              {isCorrected && processedText(addDays(lastDay, 1), today())}
            </>
          )
        }
      />
      <SelectField
        label={WORDS.status()}
        field={fields.status}
        options={employeeStatuses.options()}
        placeholder={fields.status.value}
        hint={
          fields.status.value === 'suspended' &&
          lang(
            'Payroll leaves them out. If they are paid meanwhile, keep “Active”.',
            'Mishahara haimhusishi. Kama analipwa wakati huo, acha “Yupo kazini”.',
          )
        }
      />
    </FieldSet>
  );
}

/** `loginHint` says where the employee's login has another address than HR. */
export function PersonalFields({ fields, loginHint }: FieldsProps & { loginHint: string | undefined }) {
  // A birth date is limited to today at the latest, and an undefined loginHint leaves the email
  // field without a hint.
  return (
    <FieldSet legend={lang('Personal', 'Taarifa binafsi')} columns={3}>
      <TextField label={WORDS.phone()} type="tel" field={fields.phone} />
      <TextField label={WORDS.email()} type="email" field={fields.email} hint={loginHint} />
      <TextField label={lang('National ID (NIDA)', 'Kitambulisho cha Taifa (NIDA)')} field={fields.nationalId} />
      <DateField label={lang('Date of Birth', 'Tarehe ya Kuzaliwa')} field={fields.dateOfBirth} max={today()} />
      <SelectField label={lang('Gender', 'Jinsia')} field={fields.gender} options={[none(), ...genders.options()]} />
      <SelectField
        label={lang('Marital Status', 'Hali ya Ndoa')}
        field={fields.maritalStatus}
        options={[none(), ...maritalStatuses.options()]}
      />
      <TextField label={WORDS.address()} field={fields.physicalAddress} />
      <TextField label={lang('Emergency Contact', 'Mtu wa Dharura')} field={fields.emergencyContactName} />
      <TextField label={lang('Emergency Phone', 'Simu ya Dharura')} type="tel" field={fields.emergencyContactPhone} />
    </FieldSet>
  );
}

/**
 * The wallet provider can be emptied again, but the pay frequency has no empty entry: it starts as
 * 'monthly', and the base salary's hint depends on it.
 */
export function PayFields({ fields }: FieldsProps) {
  return (
    <FieldSet legend={lang('Payment', 'Malipo')} columns={3}>
      <SuggestField label={lang('Bank', 'Benki')} field={fields.bankName} options={BANKS} />
      <TextField label={lang('Account Number', 'Namba ya Akaunti')} field={fields.bankAccountNumber} />
      <TextField label={lang('Account Name', 'Jina la Akaunti')} field={fields.bankAccountName} />
      <SelectField
        label={lang('Mobile Money', 'Pesa kwa Simu')}
        field={fields.mobileMoneyProvider}
        options={[none(), ...WALLETS]}
      />
      <TextField label={lang('Wallet Number', 'Namba ya Pesa kwa Simu')} type="tel" field={fields.mobileMoneyNumber} />
      <SelectField
        label={lang('Pay Frequency', 'Mzunguko wa Malipo')}
        field={fields.paymentFrequency}
        options={payFrequencies.options()}
      />
    </FieldSet>
  );
}

/**
 * The tick boxes and the numbers are separate values: entering an NHIF number does not tick the
 * contribution, nor does clearing the box remove the number.
 */
export function StatutoryFields({ fields }: FieldsProps) {
  return (
    <FieldSet legend={lang('Statutory', 'Makato ya kisheria')}>
      <TextField label="TIN" field={fields.taxId} />
      <TextField label={lang('NSSF Number', 'Namba ya NSSF')} field={fields.nssfMemberNumber} />
      <TextField label={lang('WCF Number', 'Namba ya WCF')} field={fields.wcfMemberNumber} />
      <TextField label={lang('NHIF Number', 'Namba ya NHIF')} field={fields.nhifMemberNumber} />
      <CheckboxField label={lang('Repays a HESLB loan', 'Analipa mkopo wa HESLB')} field={fields.heslbBeneficiary} />
      <CheckboxField label={lang('Contributes to NHIF', 'Anachangia NHIF')} field={fields.nhifMember} />
    </FieldSet>
  );
}
