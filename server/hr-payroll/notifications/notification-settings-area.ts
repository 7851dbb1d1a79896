/*
 * Lets a company see its HR notifications, switch them on or off and replace their wording.
 * Switches and own wording are stored separately, on top of the built-in templates, and each route
 * that changes one answers with the setting read afresh. The list also carries the active
 * headcount and its limit, so the page can explain why a message is held.
 */
import * as v from 'valibot';
import { optionalLongText } from '#contract/field-shapes.ts';
import type { HrNotificationSetting } from '#contract/hr-payroll/hr-settings.ts';
import { effectiveWording, placeholdersIn } from '#contract/notifications/catalog.ts';
import { dropWording, saveWording, withOwnWording } from '#server/notifications/catalog.ts';
import { defineArea } from '#server/platform/area.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import { serve } from '#server/platform/serve.ts';
import { refuseAsMissing } from '#server/platform/store/collection.ts';
import { HR_AREA } from '../hr-access.ts';
import { activeEmployees } from '../people/employees.ts';
import { CATEGORIES, HR_NOTIFICATIONS, type HrNotification } from './hr-notifications.ts';
import { isHeldByHeadcount, isSwitchedOn, MONTH_END_MIN_EMPLOYEES, switches } from './send-notification.ts';

/**
 * Ties each wording field to its channel. The order here is the order of the fields in the answer.
 */
const FIELDS = [
  { channel: 'sms', field: 'smsBody' },
  { channel: 'email', field: 'emailSubject' },
  { channel: 'email', field: 'emailTextBody' },
] as const;

/**
 * Both parts are optional, so the page can flip the switch without sending any wording, and the
 * reverse.
 */
const changesInput = v.object({
  enabled: v.optional(v.boolean()),
  copy: v.optional(
    v.object({ smsBody: optionalLongText, emailSubject: optionalLongText, emailTextBody: optionalLongText }),
  ),
});

function notificationOf(key: string): HrNotification {
  return HR_NOTIFICATIONS.find((notification) => notification.key === key) ?? refuseAsMissing('notification');
}

function settingOf(context: TenantContext, notification: HrNotification): HrNotificationSetting {
  // The template is taken out here so that it does not travel to the page with the rest of the
  // description.
  const { template, monthEnd = false, ...about } = notification;
  const worded = withOwnWording(context, template);
  // Read from the built-in wording, not the company's own, so a placeholder that the company has
  // deleted from its text is still offered. All fields get the same list.
  const variables = placeholdersIn(template.defaults);
  return {
    ...about,
    monthEnd,
    channels: ['sms', 'email'],
    enabled: isSwitchedOn(context, notification),
    customized: FIELDS.some(({ field }) => worded.copy?.[field]),
    heldByHeadcount: isHeldByHeadcount(context, notification),
    fields: FIELDS.map(({ channel, field }) => ({ channel, field, variables, value: effectiveWording(worded, field) })),
  };
}

export const notificationSettingsArea = defineArea({
  ...HR_AREA,
  routes: [
    serve('GET /hr-payroll/notification-settings', (context) => ({
      notifications: HR_NOTIFICATIONS.map((notification) => settingOf(context, notification)),
      categories: CATEGORIES,
      monthEndMinEmployees: MONTH_END_MIN_EMPLOYEES,
      activeEmployeeCount: activeEmployees(context).length,
    })),

    serve('PUT /hr-payroll/notification-settings/:key', { body: changesInput }, (context) => {
      const notification = notificationOf(context.params.key);
      const { key, template } = notification;
      const { enabled, copy } = context.body;
      // Compared with undefined because false is a real choice: it switches the message off.
      if (enabled !== undefined) switches.merge(context, { [key]: enabled });
      if (copy && Object.values(copy).includes(''))
        refuse(400, 'copy_empty', ['A message cannot be empty.', 'Ujumbe hauwezi kuwa mtupu.']);
      // New fields are laid over the company's earlier ones, so changing only the SMS keeps an
      // e-mail subject it had reworded before.
      if (copy) saveWording(context, template, { ...withOwnWording(context, template).copy, ...copy });
      return settingOf(context, notification);
    }),

    serve('DELETE /hr-payroll/notification-settings/:key/copy', (context) => {
      const notification = notificationOf(context.params.key);
      // Only the wording goes back to the built-in text. The switch stays as it was.
      dropWording(context, notification.key);
      return settingOf(context, notification);
    }),
  ],
});
