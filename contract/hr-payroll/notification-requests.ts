/*
 * Merges the requests for HR's message settings into the shared `Requests` interface.
 */
import type { HrNotificationSetting, HrNotificationSettings, HrWordingField } from './hr-settings.ts';

declare module '#contract/requests.ts' {
  interface Requests {
    'GET /hr-payroll/notification-settings': { reply: HrNotificationSettings };
    'PUT /hr-payroll/notification-settings/:key': {
      /**
       * Carries the switch or the wording, and the wording may name just some fields.
       */
      body: { enabled: boolean } | { copy: Partial<Record<HrWordingField, string>> };
      reply: HrNotificationSetting;
    };
    'DELETE /hr-payroll/notification-settings/:key/copy': { reply: HrNotificationSetting };
  }
}
