/*
 * Holds the notification settings read from the server and the two writes that change one of them.
 * Both writes pass their result through keepReply, so the list shows the saved setting without
 * reading everything again.
 */
import type {
  DisplayText,
  HrNotificationSetting,
  HrNotificationSettings,
  HrWordingField,
} from '#contract/hr-payroll/hr-settings.ts';
import { lang } from '#core/language.ts';
import type { Result } from '#core/requests/request.ts';
import { hrData } from '#features/hr/hr-data.ts';

export const notificationSettings = hrData.resource('GET /hr-payroll/notification-settings', { bare: true });

export const inPageLanguage = (text: DisplayText) => (typeof text === 'string' ? text : lang(text.en, text.sw));

function keepReply(result: Result<HrNotificationSetting>): Result<HrNotificationSetting> {
  // Swaps in the returned setting by its key and keeps the order of the list. A failed result
  // changes nothing and goes back to the caller, which reports it.
  if (result.ok) {
    notificationSettings.update((all): HrNotificationSettings => ({
      ...all,
      notifications: all.notifications.map((setting) => (setting.key === result.data.key ? result.data : setting)),
    }));
  }
  return result;
}

export async function changeNotification(
  key: string,
  body: { enabled: boolean } | { copy: Partial<Record<HrWordingField, string>> },
) {
  return keepReply(
    await hrData.call('PUT /hr-payroll/notification-settings/:key', { params: { key }, body, bare: true }),
  );
}

export async function restoreDefaultWording(key: string) {
  return keepReply(
    await hrData.call('DELETE /hr-payroll/notification-settings/:key/copy', { params: { key }, bare: true }),
  );
}
