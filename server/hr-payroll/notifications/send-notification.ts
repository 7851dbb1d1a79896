import { CUSTOMER_PORTAL } from '#contract/accounting/portal-link.ts';
import type { HrWordingField } from '#contract/hr-payroll/hr-settings.ts';
import { sumBy } from '#contract/money.ts';
import { dispatchMessage } from '#server/messaging/sent-messages.ts';
import { creditsOf, sendSms } from '#server/messaging/text-messages.ts';
import { notificationText } from '#server/notifications/catalog.ts';
import { companyOf, members } from '#server/platform/company/members.ts';
import { isAdmin } from '#server/platform/company/rights.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { publicLink } from '#server/platform/http/own-hosts.ts';
import { Refusal, refuse } from '#server/platform/refuse.ts';
import { defineCompanyValue } from '#server/platform/store/company-value.ts';
import { requireCredits } from '#server/sms-credits/sms-account.ts';
import { activeEmployees } from '../people/employees.ts';
import type { HrNotification } from './hr-notifications.ts';

const messageGroup = 'hr-notification';

export const MONTH_END_MIN_EMPLOYEES = 10;

export const switches = defineCompanyValue<Record<string, boolean | undefined>>(
  'hr-notification-switches',
  {},
  { module: 'hr_payroll' },
);

export function isSwitchedOn(context: TenantContext, { key }: HrNotification): boolean {
  return switches.read(context)[key] === true;
}

export function isHeldByHeadcount(context: TenantContext, { monthEnd = false }: HrNotification): boolean {
  return monthEnd && activeEmployees(context).length < MONTH_END_MIN_EMPLOYEES;
}

/** For a message that a member sends by hand: the page then offers to switch it on. */
export function requireSwitchedOn(context: TenantContext, notification: HrNotification): void {
  if (!isSwitchedOn(context, notification))
    refuse(409, 'notification_off', ['This notification is switched off.', 'Taarifa hii imezimwa.']);
}

interface Recipient {
  email?: string | undefined;
  phone?: string | undefined;
}

type Values = Record<string, string>;

/** A wrong number or an empty credit balance stops this SMS only, not the e-mail or the rest of the staff. */
function trySms(context: TenantContext, to: string, body: string): boolean {
  try {
    sendSms(context, { to, body, messageGroup });
    return true;
  } catch (error) {
    if (error instanceof Refusal) return false;
    throw error;
  }
}

function wordingFor(context: TenantContext, { template }: HrNotification, values: Values) {
  const filled = { ...values, company_name: companyOf(context).displayName };
  return (field: HrWordingField) => notificationText(context, template, field, filled);
}

/** Asked before several people are written to: those who have only a phone would be missed where the credits run out. */
export function requireCreditsForAll(
  context: TenantContext,
  notification: HrNotification,
  letters: readonly { recipient: Recipient; values: Values }[],
): void {
  const texts = letters.map(({ recipient: { email, phone }, values }) => ({
    isOnlyWay: !email,
    credits: phone ? creditsOf(context, phone, wordingFor(context, notification, values)('smsBody')) : 0,
  }));
  const needed = sumBy(texts, ({ credits }) => credits);
  if (texts.some(({ isOnlyWay, credits }) => isOnlyWay && credits > 0)) requireCredits(context, needed);
}

/** Sends on each channel that the recipient has, and answers which of them carried the message. */
export function notify(
  context: TenantContext,
  notification: HrNotification,
  { email, phone }: Recipient,
  values: Values,
) {
  if (!isSwitchedOn(context, notification) || isHeldByHeadcount(context, notification))
    return { email: false, sms: false };

  const wording = wordingFor(context, notification, values);
  if (email)
    dispatchMessage(
      context,
      { channel: 'email', to: email, subject: wording('emailSubject'), text: wording('emailTextBody') },
      { messageGroup },
    );
  return { email: Boolean(email), sms: phone ? trySms(context, phone, wording('smsBody')) : false };
}

export function notifyEmployer(context: TenantContext, notification: HrNotification, values: Values): void {
  for (const member of members.list(context).filter(isAdmin)) notify(context, notification, member, values);
}

/** Where a code is enough to get in, on any phone. */
export function portalLink({ tenantId, request }: TenantContext & { request: Request }): string {
  return publicLink(`${CUSTOMER_PORTAL}?${new URLSearchParams({ tenantId, mode: 'employee' })}`, request);
}
