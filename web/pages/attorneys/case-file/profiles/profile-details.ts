/*
 * Tells whether a court or compliance profile holds any real detail, and supplies the message for
 * when it does not; an absent profile counts as empty.
 */
import type { Compliance, Litigation } from '#contract/attorneys/case-records.ts';
import { lang } from '#core/language.ts';

/**
 * Text of spaces alone counts as missing.
 */
const anyFilled = (details: (string | undefined)[]) => details.some((detail) => detail?.trim());

/** The country is always filled in, so it tells nothing of the case. */
export function hasCourtDetails(profile: Litigation = {}): boolean {
  const { caseNumber, courtName, courtLevel, registry, division, judgeName, natureOfClaim } = profile;
  return anyFilled([caseNumber, courtName, courtLevel, registry, division, judgeName, natureOfClaim]);
}

/**
 * Country and frequency are left out, because the form gives both a value even when nobody touches
 * them.
 */
export function hasComplianceDetails(profile: Compliance = {}): boolean {
  const { engagementSubtype, institutions = [], renewalAt, responsibleUserId, notes } = profile;
  return anyFilled([engagementSubtype, ...institutions, renewalAt, responsibleUserId, notes]);
}

export const nothingFilledIn = () => lang('Fill in at least one detail.', 'Jaza angalau taarifa moja.');
