import { fieldsOf } from '#contract/fields.ts';
import { type Channel, CHANNELS, type MessageKind } from '#contract/microfinance/lending-policy.ts';
import type { TenantSettings } from '#contract/tenants/settings.ts';
import { sendSms, sendWhatsApp } from '#server/messaging/text-messages.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { Refusal } from '#server/platform/refuse.ts';
import { readSettings } from '#server/tenants/settings.ts';
import { clients } from './records.ts';

export const LENDING_MESSAGES = 'microfinance';

export function institutionName(context: TenantContext): string {
  const { mfInstitutionName, companyName = '' } = readSettings(context);
  return typeof mfInstitutionName === 'string' && mfInstitutionName ? mfInstitutionName : companyName;
}

export function shillings(amount: number): string {
  return `TSh ${Math.round(amount).toLocaleString('en-US')}`;
}

/** Sends a text under the institution's name, and answers what was sent. Refuses a bad number, or for want of credits. */
export function sendText(context: TenantContext, channel: Channel, to: string, text: string): string {
  const message = { to, body: `${institutionName(context)}: ${text}`, messageGroup: LENDING_MESSAGES };
  if (channel === 'sms') sendSms(context, message);
  else sendWhatsApp(context, message);
  return message.body;
}

/** Like `sendText`, for where a message that cannot go must not undo the work. Answers nothing when it did not go. */
function trySendingText(...message: Parameters<typeof sendText>): string | undefined {
  try {
    return sendText(...message);
  } catch (error) {
    if (error instanceof Refusal) return undefined;
    throw error;
  }
}

/** How this kind of message goes by itself; nothing while the company has not switched it on. */
export function automaticChannel(settings: TenantSettings, kind: MessageKind): Channel | undefined {
  if (fieldsOf(settings.mfNotifications)[kind] !== true) return undefined;
  return CHANNELS.find((channel) => fieldsOf(settings.mfNotificationChannels)[channel] !== false);
}

export function notifyClient(context: TenantContext, kind: MessageKind, clientId: string, text: string): void {
  const channel = automaticChannel(readSettings(context), kind);
  const client = channel && clients.find(context, clientId);
  if (client) trySendingText(context, channel, client.phoneNumber, text);
}
