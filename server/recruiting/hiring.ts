import { randomUUID } from 'node:crypto';
import { today } from '#contract/calendar-day.ts';
import { BASE_CURRENCY } from '#contract/money.ts';
import { hasSameWords, isSameName, nameKey } from '#contract/name-key.ts';
import { normalizePhone } from '#contract/phone-number.ts';
import type { Candidate, CandidateStage } from '#contract/recruiting/candidate.ts';
import type { Offer } from '#contract/recruiting/offer.ts';
import type { Requisition } from '#contract/recruiting/requisition.ts';
import { activeEmployees, createEmployee, employees } from '#server/hr-payroll/people/employees.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { noteActivity, stateInSwahili } from './activity.ts';
import { candidates, offers, requisitions } from './records.ts';

/** The id has no prefix, since its first eight characters are shown as the candidate's number. */
export const newCandidateFields = () => ({ candidateId: randomUUID(), stage: 'applied' as const });

/** Payroll is in shillings: pay offered in another currency is left for HR to enter. */
const salaryOf = (offer: Offer | undefined) => (offer?.currency === BASE_CURRENCY ? offer.baseSalary : 0);

/** What HR calls a job's terms. */
const EMPLOYMENT_TYPES: Record<Requisition['employmentType'], string> = {
  'full-time': 'permanent',
  'part-time': 'part_time',
  contract: 'contract',
  intern: 'intern',
};

const mailbox = ({ email }: Pick<Candidate, 'email'>) => email?.trim().toLowerCase();
const firstName = (fullName: string) => nameKey(fullName).split(' ')[0];

/**
 * Who works here already, so that nobody is paid twice: an e-mail address and the first name tell it, or a phone number and
 * the whole name, in any order. A family may share both, and each of them is paid.
 */
function colleagueOf(context: TenantContext, candidate: Candidate) {
  const { fullName } = candidate;
  const [address, phone] = [mailbox(candidate), normalizePhone(candidate.phone)];
  const colleagues = activeEmployees(context).filter((employee) => {
    const hasAddress = address && mailbox(employee) === address;
    // Where no number is known, people type "0".
    const hasPhone = phone.length >= 9 && normalizePhone(employee.phone) === phone;
    const isLike = hasAddress && firstName(employee.fullName) === firstName(fullName);
    return isLike || ((hasAddress || hasPhone) && hasSameWords(employee.fullName, fullName));
  });
  return (
    colleagues.find(({ fullName }) => isSameName(fullName, candidate.fullName)) ??
    colleagues.find(({ fullName }) => hasSameWords(fullName, candidate.fullName)) ??
    colleagues[0]
  );
}

function employ(context: TenantContext, candidate: Candidate, offer: Offer | undefined) {
  const job = requisitions.get(context, candidate.requisitionId);
  const { employeeId } = createEmployee(context, {
    fullName: candidate.fullName,
    email: candidate.email,
    phone: candidate.phone,
    gender: candidate.gender,
    jobTitle: job.title,
    department: job.department,
    employmentType: EMPLOYMENT_TYPES[job.employmentType],
    managerId: employees.find(context, job.hiringManagerUserId)?.employeeId,
    baseSalary: salaryOf(offer),
    hiredAt: offer?.startDate || today(),
    status: 'active',
  });
  candidates.update(context, candidate.candidateId, { employeeId });
  return { employeeId };
}

/** Whoever was hired before they accepted has no pay yet. What HR has entered since stays. */
export function settleTerms(context: TenantContext, { employeeId }: Candidate, offer: Offer): void {
  const employee = employees.find(context, employeeId);
  const baseSalary = salaryOf(offer);
  if (!employee || employee.baseSalary || baseSalary === 0) return;
  employees.update(context, employee.employeeId, { baseSalary, hiredAt: offer.startDate || employee.hiredAt });
}

/** The last hire fills the job, which takes it off the careers site. Taking that hire back opens it again. */
function countHires(context: TenantContext, requisitionId: string): void {
  const { hiredCount: before = 0 } = requisitions.get(context, requisitionId);
  const hiredCount = candidates.count(context, { requisitionId, stage: 'hired' });
  const job = requisitions.update(context, requisitionId, { hiredCount });
  if (hiredCount < job.openings) {
    if (job.status === 'filled' && before >= job.openings)
      requisitions.update(context, requisitionId, { status: 'open' });
    return;
  }
  if (job.status !== 'open') return;
  requisitions.update(context, requisitionId, { status: 'filled' });
  noteActivity(context, job, 'job_filled', ['All openings filled', 'Nafasi zote zimejazwa']);
}

/**
 * Any stage may follow any other. However often a candidate is hired, one employee is made, unless HR has deleted that
 * one since. A colleague who gets another post stays the one that they are, with the pay that HR gives them.
 */
export function moveCandidate(
  context: TenantContext,
  candidate: Candidate,
  stage: CandidateStage,
  offer?: Offer,
): { createdEmployee?: { employeeId: string } } {
  if (candidate.stage === stage) return {};
  const isHire = stage === 'hired';
  candidates.update(context, candidate.candidateId, { stage, hiredAt: isHire ? new Date().toISOString() : undefined });
  noteActivity(context, candidate, 'stage_changed', [
    `${candidate.fullName} moved from ${candidate.stage} to ${stage}`,
    `${candidate.fullName} amehamishwa: ${stateInSwahili(candidate.stage)} → ${stateInSwahili(stage)}`,
  ]);
  if (isHire || candidate.stage === 'hired') countHires(context, candidate.requisitionId);
  if (!isHire || employees.find(context, candidate.employeeId)) return {};
  const colleague = colleagueOf(context, candidate);
  if (colleague) {
    candidates.update(context, candidate.candidateId, { employeeId: colleague.employeeId });
    return {};
  }
  const accepted = offer ?? offers.findBy(context, { candidateId: candidate.candidateId, status: 'accepted' });
  return { createdEmployee: employ(context, candidate, accepted) };
}
