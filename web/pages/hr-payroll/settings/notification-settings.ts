import type { Bilingual, HrNotificationSetting, HrNotificationSettings } from '#contract/hr-payroll/hr-settings.ts';
import { lang } from '#core/language.ts';
import type { Result } from '#core/request.ts';
import { createResource } from '#core/resource.ts';
import { hrApi } from '#features/hr/hr-api.ts';

export const notificationSettings = createResource(() =>
  hrApi.get<HrNotificationSettings>('/hr-payroll/notification-settings'),
);

export const inPageLanguage = ({ en, sw }: Bilingual) => lang(en, sw);

const settingPath = (key: string) => `/hr-payroll/notification-settings/${encodeURIComponent(key)}`;

function keepReply(result: Result<HrNotificationSetting>): Result<HrNotificationSetting> {
  if (result.ok) {
    notificationSettings.update((all) => ({
      ...all,
      notifications: all.notifications.map((setting) => (setting.key === result.data.key ? result.data : setting)),
    }));
  }
  return result;
}

export async function changeNotification(key: string, change: { enabled: boolean } | { copy: object }) {
  return keepReply(await hrApi.put(settingPath(key), change));
}

export async function restoreDefaultWording(key: string) {
  return keepReply(await hrApi.delete(`${settingPath(key)}/copy`));
}
