import { lang } from '#core/language.ts';
import { createModuleData } from '#core/requests/module-data.ts';
import type { FailureOptions } from '#core/requests/request.ts';
import { tenantId } from '#core/session/session-store.ts';

const supplies = () => ({ tenantId: tenantId() });

/** Whatever is sent shows in the log. */
export const messagingData = createModuleData({
  supplies,
  changes: {
    '/email': ['/email/automations', '/notifications'],
    '/whatsapp/campaigns': ['/whatsapp/campaigns', '/social-media/whatsapp/messages', '/notifications'],
    '/social-media/whatsapp/send': ['/social-media/whatsapp/messages', '/notifications'],
    '/crm': ['/crm', '/messaging/contact-groups'],
  },
});

/** For the POSTs that only ask something, and so outdate nothing. */
export const messagingChecks = createModuleData({
  supplies,
  changes: { '/bulk-sms': [], '/whatsapp': [], '/email': [], '/social-media': [] },
});

/** "Failed: " and the server's reason. */
export function failedWith(options: FailureOptions = {}): FailureOptions {
  return {
    opening: lang('Failed: ', 'Imeshindwa: '),
    fallback: lang('Unknown error', 'Hitilafu isiyojulikana'),
    unreachable: lang('Network error', 'Hitilafu ya mtandao'),
    ...options,
  };
}
