import { companyData } from '#core/session/company-data.ts';

/** The company's own SMS and e-mail senders. */
export const notificationSettings = companyData.resource('GET /notification-settings');
