/*
 * Guards that a loan must pass, each comparing a client, product, application or approving member
 * with the product's terms or the company's lending policy. A failed test ends in a refusal with a
 * code and a message in English and Swahili; a guard that passes returns nothing. Policy limits
 * are read from the tenant's settings when the guard runs, and a numeric limit that is not above
 * zero switches its test off. The guards share no state and do not call one another. The tables
 * further down give Swahili words for units and levels, and turn roles into levels that can be
 * ranked.
 */
import { rolesOf } from '#contract/auth/role-access.ts';
import type { Member } from '#contract/company/member.ts';
import { ANSWERABLE } from '#contract/microfinance/applications/application-requests.ts';
import {
  APPROVAL_LEVELS,
  type AskedTerms,
  guarantorsNeeded,
} from '#contract/microfinance/applications/application-rules.ts';
import type { ApprovalLevel, LoanApplication } from '#contract/microfinance/applications/application.ts';
import type { LoanProduct } from '#contract/microfinance/applications/product.ts';
import { PROPERTY_WORDS } from '#contract/microfinance/applications/property-words.ts';
import type { Client } from '#contract/microfinance/clients/client.ts';
import { policyNumber } from '#contract/microfinance/lending-policy.ts';
import { UNITS_A_YEAR } from '#contract/microfinance/loans/loan-schedule.ts';
import { percentOf } from '#contract/numbers.ts';
import { counted, type Words } from '#contract/wording.ts';
import { isAdmin } from '#server/platform/company/rights.ts';
import type { MemberContext, TenantContext } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import { readSettings } from '#server/tenants/settings.ts';
import { shillings } from '../client-messages.ts';
import { loans } from '../loans/loan-records.ts';
import { pledgedValue } from '../loans/payout.ts';
import { collateral, guarantors } from '../records.ts';

/**
 * Blacklisting and pending KYC are tested before the loan count, so a client who fails on several
 * grounds hears about their status first.
 */
export function requireBorrower(context: TenantContext, { clientId, status }: Client): void {
  if (status === 'blacklisted')
    refuse(409, 'client_blacklisted', ['This client is on the blacklist.', 'Mteja huyu yuko kwenye orodha nyeusi.']);
  if (status === 'pending_kyc')
    refuse(409, 'kyc_pending', ["Approve this client's KYC first.", 'Idhinisha KYC ya mteja huyu kwanza.']);
  const mostCycles = policyNumber(readSettings(context), 'mfPolicyMaxLoanCycles');
  // With a limit of 3, a client who already has 3 loans is refused, as the next would be the
  // fourth. The count filters on the client alone, so repaid loans use up the limit as well.
  if (mostCycles > 0 && loans.count(context, { clientId }) >= mostCycles) {
    refuse(409, 'too_many_cycles', [
      `The lending policy allows a client ${counted(mostCycles, 'loan')}.`,
      `Sera ya mikopo inaruhusu mteja mikopo ${mostCycles}.`,
    ]);
  }
}

/**
 * Both ends of each range are allowed, and the amount is tested before the term.
 */
export function requireProductTerms(product: LoanProduct, asked: AskedTerms): void {
  const { minAmount, maxAmount, minDuration, maxDuration, durationUnit } = product;
  if (asked.requestedAmount < minAmount || asked.requestedAmount > maxAmount) {
    refuse(400, 'amount_out_of_range', [
      `This product lends ${shillings(minAmount)} to ${shillings(maxAmount)}.`,
      `Bidhaa hii ya mkopo hutoa ${shillings(minAmount)} hadi ${shillings(maxAmount)}.`,
    ]);
  }
  // In the product's own unit: 13 weeks are 3 months.
  const askedAYear = UNITS_A_YEAR[asked.requestedDurationUnit ?? 'months'];
  // A term asked without a unit counts as months. Multiplying first keeps 13 weeks at exactly 3
  // months (13 * 12 / 52). Nothing is rounded, so 14 weeks become about 3.23 months and exceed a
  // maximum of 3.
  const term = (asked.requestedDuration * UNITS_A_YEAR[durationUnit]) / askedAYear;
  if (term < minDuration || term > maxDuration) {
    refuse(400, 'term_out_of_range', [
      `This product lends for ${minDuration} to ${maxDuration} ${durationUnit}.`,
      `Muda wa bidhaa hii ya mkopo ni ${DURATION_UNITS[durationUnit]} ${minDuration} hadi ${maxDuration}.`,
    ]);
  }
}

/**
 * Tests guarantors, then the presence of fitting collateral, then its value, and stops at the
 * first that fails.
 */
export function requireSecurity(context: TenantContext, product: LoanProduct, application: LoanApplication): void {
  const { applicationId, requestedAmount } = application;
  const needed = guarantorsNeeded(product);
  // Only guarantors with a status in ANSWERABLE count. When none are needed the comparison is
  // false, so the guarantor test passes.
  if (guarantors.count(context, { applicationId, status: { in: ANSWERABLE } }) < needed) {
    refuse(409, 'guarantors_required', [
      `This product needs ${counted(needed, 'guarantor')}.`,
      `Bidhaa hii ya mkopo inahitaji wadhamini ${needed}.`,
    ]);
  }
  // The loan-to-value limit further down therefore applies only to products that require
  // collateral.
  if (!product.requiresCollateral) return;

  const { collateralTypes: kinds = [] } = product;
  // A product that lists no kinds takes every kind. Collateral of a kind it does not list is left
  // out of the value below too.
  const accepted = collateral
    .list(context, { applicationId })
    .filter(({ type }) => kinds.length === 0 || kinds.includes(type));
  if (accepted.length === 0) {
    const words = new Map<string, Words>(Object.entries(PROPERTY_WORDS));
    // Half 0 is the English word and 1 the Swahili. A kind without an entry in PROPERTY_WORDS
    // appears under its own key.
    const named = (half: 0 | 1) => kinds.map((kind) => (words.get(kind)?.[half] ?? kind).toLowerCase()).join(', ');
    const [english, swahili] = kinds.length > 0 ? [` (${named(0)})`, ` (${named(1)})`] : ['', ''];
    refuse(409, 'collateral_required', [
      `This product needs collateral${english}.`,
      `Bidhaa hii ya mkopo inahitaji dhamana${swahili}.`,
    ]);
  }
  const mostLtv = policyNumber(readSettings(context), 'mfPolicyLtvMax');
  const value = pledgedValue(accepted);
  // A value of 0 is refused before a percentage of it is taken. A loan of 3,400,000 against a
  // pledged value of 4,200,000 is about 81%, so it fails a limit of 80 and passes one of 85.
  if (mostLtv > 0 && (value === 0 || percentOf(requestedAmount, value) > mostLtv)) {
    refuse(409, 'ltv_too_high', [
      `The policy lends at most ${mostLtv}% of the collateral's value, ${shillings(value)}.`,
      `Sera inaruhusu mkopo wa hadi ${mostLtv}% ya thamani ya dhamana, yaani ${shillings(value)}.`,
    ]);
  }
}

/**
 * An application without a debt ratio counts as 0 and passes that test; a ratio equal to the limit
 * passes too.
 */
export function requirePolicy(context: TenantContext, product: LoanProduct, { dtiRatio = 0 }: LoanApplication): void {
  const settings = readSettings(context);
  const mostDti = policyNumber(settings, 'mfPolicyDtiMax');
  if (mostDti > 0 && dtiRatio > mostDti) {
    refuse(409, 'dti_too_high', [
      `Repayments would take ${dtiRatio}% of the income; the policy allows ${mostDti}%.`,
      `Marejesho yatachukua ${dtiRatio}% ya kipato; sera inaruhusu ${mostDti}%.`,
    ]);
  }
  // An insurance fee of 0 counts as no insurance, just like an absent one.
  if (settings.mfPolicyInsuranceRequired === 'yes' && !product.insuranceFeeValue) {
    refuse(409, 'insurance_required', [
      'The lending policy requires insurance, and this product has none.',
      'Sera ya mikopo inahitaji bima, na bidhaa hii ya mkopo haina.',
    ]);
  }
}

const DURATION_UNITS = { days: 'siku', weeks: 'wiki', months: 'miezi', years: 'miaka' };

/**
 * Swahili half of the refusal in requireAuthority; the English half is made from the level's own
 * key. The Record type makes a new approval level fail to compile until it has a word here.
 */
const APPROVERS: Record<ApprovalLevel, string> = {
  loan_officer: 'afisa mikopo',
  branch_manager: 'meneja wa tawi',
  credit_committee: 'kamati ya mikopo',
  director: 'mkurugenzi',
  ceo: 'mkurugenzi mkuu',
  board: 'bodi',
};

/**
 * Keys are plain strings, so the compiler does not catch a misspelt role. A role that is absent
 * here falls to the defaults in rankOf.
 */
const LEVEL_OF_ROLE: Partial<Record<string, ApprovalLevel>> = {
  branch_manager: 'branch_manager',
  loan_manager: 'branch_manager',
  credit_committee: 'credit_committee',
  director: 'director',
  mf_director: 'director',
  ceo: 'ceo',
  mf_ceo: 'ceo',
};

/** The owner and the company's administrators speak for the board. */
function rankOf(member: Member): number {
  // The table wins over the administrator test, which sees one role at a time on a copy of the
  // member. A role that matches neither ranks as a loan officer.
  const levelOf = (role: string) =>
    LEVEL_OF_ROLE[role] ?? (isAdmin({ ...member, roles: [role] }) ? 'board' : 'loan_officer');
  // The rank is a position in APPROVAL_LEVELS, so that list must run from lowest to highest.
  // Someone who is both branch manager and director gets the director's rank. The leading 0 covers
  // a member without roles, for whom Math.max would give -Infinity.
  return Math.max(0, ...rolesOf(member).map((role) => APPROVAL_LEVELS.indexOf(levelOf(role))));
}

/**
 * Two separate tests must both pass: the rank of the member's roles, and then the personal limit
 * in their staff profile.
 */
export function requireAuthority(context: MemberContext, level: ApprovalLevel, amount: number): void {
  if (rankOf(context.member) < APPROVAL_LEVELS.indexOf(level)) {
    refuse(403, 'approval_level_too_low', [
      `${shillings(amount)} needs approval at ${level.replace('_', ' ')} level.`,
      `${shillings(amount)} zinahitaji idhini ya ${APPROVERS[level]}.`,
    ]);
  }
  const profile = readSettings(context).mfStaffProfiles?.find(({ userId }) => userId === context.userId);
  // Without a profile or a limit this is NaN, and NaN > 0 is false, so no personal cap applies. An
  // amount equal to the limit is allowed.
  const ownLimit = Number(profile?.approvalLimit);
  if (ownLimit > 0 && amount > ownLimit) {
    refuse(403, 'above_approval_limit', [
      `Your approval limit is ${shillings(ownLimit)}.`,
      `Kikomo chako cha kuidhinisha ni ${shillings(ownLimit)}.`,
    ]);
  }
}
