/*
 * Declares the messages HR can send, each with its built-in SMS and e-mail text and the bilingual
 * description shown on the settings page. One helper turns a description and its default wording
 * into a catalog template, and the results are used both by the code that sends and by the
 * settings routes. Declaring a message does not switch it on: a company's switches start out
 * empty, and a missing switch counts as off.
 */
import type { Bilingual, HrNotificationSetting, HrWordingField } from '#contract/hr-payroll/hr-settings.ts';
import { defineNotification, type Notification } from '#server/notifications/catalog.ts';

/**
 * Shares its field types with the settings contract, because these values are passed on to the
 * page unchanged.
 */
type Description = Pick<HrNotificationSetting, 'key' | 'category' | 'audience' | 'trigger' | 'kind'>;

export interface HrNotification extends Description {
  name: Bilingual;
  /**
   * Marks a message that is held back while the company has fewer than ten active employees. Left
   * out, it counts as false.
   */
  monthEnd?: boolean;
  template: Notification;
}

/**
 * A notification's category must be one of these keys for the page to be able to place it under a
 * label.
 */
export const CATEGORIES = [
  { key: 'payroll', label: { en: 'Payroll', sw: 'Mishahara' } },
  { key: 'leave', label: { en: 'Leave', sw: 'Likizo' } },
  { key: 'portal', label: { en: 'Employee portal', sw: 'Portal ya mfanyakazi' } },
];

/**
 * These two are labels for the page only. Who is written to is decided by the sending code, so
 * changing a label does not change the recipients.
 */
const EMPLOYEE = { en: 'The employee', sw: 'Mfanyakazi' };
const EMPLOYER = { en: 'Company administrators', sw: 'Wasimamizi wa kampuni' };

/**
 * Takes the key and name once and hands them to both the template and the description, so the two
 * can't drift apart. The key also names the company's on/off switch, so renaming it would leave an
 * existing switch behind and turn the message off.
 */
function hrNotification(
  about: Omit<HrNotification, 'template'>,
  defaults: Record<HrWordingField, string>,
): HrNotification {
  const { key, name } = about;
  const template = defineNotification({
    module: 'hr_payroll',
    key,
    name: name.en,
    nameSw: name.sw,
    channels: ['sms', 'email'],
    defaults,
  });
  return { ...about, template };
}

/**
 * The default SMS is in Swahili and the default e-mail in English, as in the other messages here.
 * The company name is filled in when the wording is prepared, while the caller must supply the
 * other placeholders.
 */
export const PAYSLIP_READY = hrNotification(
  {
    key: 'payslip_ready',
    name: { en: 'Payslip notices', sw: 'Arifa za payslip' },
    category: 'payroll',
    audience: { en: 'Each employee in the run', sw: 'Kila mfanyakazi aliye kwenye payroll' },
    trigger: { en: 'When you press Send Payslips', sw: 'Ukibonyeza Tuma Payslip' },
    kind: 'manual',
  },
  {
    smsBody:
      '{{company_name}}: {{employee_name}}, payslip yako ya {{period}} iko tayari. Mshahara halisi: {{net_pay}}.',
    emailSubject: 'Your payslip for {{period}}',
    emailTextBody:
      'Dear {{employee_name}},\n\nYour payslip for {{period}} is ready.\nGross pay: {{gross_pay}}\nNet pay: {{net_pay}}\n\nDownload it from {{portal_link}}\n\n{{company_name}}',
  },
);

/**
 * Tells administrators of a draft only, so the text asks them to check and process it. Even when
 * switched on, it stays silent below the headcount limit.
 */
export const MONTH_END_PAYROLL = hrNotification(
  {
    key: 'month_end_payroll_ready',
    name: { en: 'Month-end payroll prepared', sw: 'Mishahara ya mwisho wa mwezi imeandaliwa' },
    category: 'payroll',
    audience: EMPLOYER,
    trigger: { en: 'When payroll is prepared automatically', sw: 'Mishahara ikiandaliwa kiotomatiki' },
    kind: 'automatic',
    monthEnd: true,
  },
  {
    smsBody: '{{company_name}}: mishahara ya {{period}} imeandaliwa ({{net_pay}}). Tafadhali ikague.',
    emailSubject: 'Payroll for {{period}} is ready to check',
    emailTextBody:
      'The payroll of {{company_name}} for {{period}} has been prepared as a draft, with a net pay of {{net_pay}}. Please check and process it.',
  },
);

/**
 * The SMS leaves out the end date to stay short, but callers supply it all the same for the
 * e-mail.
 */
export const LEAVE_REQUESTED = hrNotification(
  {
    key: 'leave_requested',
    name: { en: 'New leave request', sw: 'Ombi jipya la likizo' },
    category: 'leave',
    audience: EMPLOYER,
    trigger: { en: 'When an employee asks for leave', sw: 'Mfanyakazi akiomba likizo' },
    kind: 'automatic',
  },
  {
    smsBody: '{{company_name}}: {{employee_name}} ameomba likizo ya siku {{days}} kuanzia {{start_date}}.',
    emailSubject: '{{employee_name}} has asked for leave',
    emailTextBody: '{{employee_name}} has asked for {{days}} day(s) of leave, from {{start_date}} to {{end_date}}.',
  },
);

/**
 * Uses the same placeholders as the request notice, but addresses the employee instead of the
 * administrators.
 */
export const LEAVE_APPROVED = hrNotification(
  {
    key: 'leave_approved',
    name: { en: 'Leave approved', sw: 'Likizo imeidhinishwa' },
    category: 'leave',
    audience: EMPLOYEE,
    trigger: { en: 'When HR approves the request', sw: 'HR ikiidhinisha ombi' },
    kind: 'automatic',
  },
  {
    smsBody: '{{company_name}}: {{employee_name}}, likizo yako ya siku {{days}} kuanzia {{start_date}} imeidhinishwa.',
    emailSubject: 'Your leave is approved',
    emailTextBody:
      'Dear {{employee_name}},\n\nYour leave of {{days}} day(s), from {{start_date}} to {{end_date}}, is approved.\n\n{{company_name}}',
  },
);

/**
 * Sent by hand, like the payslip notice. The link appears in both texts because a recipient may
 * have only a phone or only an e-mail address.
 */
export const PORTAL_INVITE = hrNotification(
  {
    key: 'employee_portal_invite',
    name: { en: 'Portal login links', sw: 'Viungo vya kuingia kwenye portal' },
    category: 'portal',
    audience: EMPLOYEE,
    trigger: { en: 'When you press Send Portal Link', sw: 'Ukibonyeza Tuma Kiungo cha Portal' },
    kind: 'manual',
  },
  {
    smsBody: '{{company_name}}: {{employee_name}}, ingia kwenye portal yako hapa: {{portal_link}}',
    emailSubject: 'Your {{company_name}} employee portal',
    emailTextBody:
      'Dear {{employee_name}},\n\nSee your payslips and ask for leave at {{portal_link}}\nSign in with this e-mail address.\n\n{{company_name}}',
  },
);

/**
 * The settings page shows messages in this order and finds them by key here. One left out could
 * still be sent by code that imports it, but no route could switch it on.
 */
export const HR_NOTIFICATIONS = [PAYSLIP_READY, MONTH_END_PAYROLL, LEAVE_REQUESTED, LEAVE_APPROVED, PORTAL_INVITE];
