export interface Bilingual {
  en: string;
  sw: string;
}

/** Shown as it stands, or in the page's language. */
export type DisplayText = string | Bilingual;

export type HrChannel = 'sms' | 'email';
export type HrWordingField = 'smsBody' | 'emailSubject' | 'emailTextBody';

/** One message that HR can send. Nothing goes out until it is switched on. */
export interface HrNotificationSetting {
  key: string;
  name: DisplayText;
  category: string;
  audience: DisplayText;
  trigger: DisplayText;
  channels?: HrChannel[];
  /** `automatic`, or else sent only when somebody presses send. */
  kind: string;
  enabled: boolean;
  customized: boolean;
  monthEnd: boolean;
  heldByHeadcount: boolean;
  /** Its wording, where that can be changed. */
  fields?: { channel: HrChannel; field: HrWordingField; value: string; variables: string[] }[];
}

export interface HrNotificationSettings {
  notifications: HrNotificationSetting[];
  categories: { key: string; label: DisplayText }[];
  monthEndMinEmployees?: number;
  activeEmployeeCount?: number;
}

export interface PayrollSettings {
  monthEndAutoRun: boolean;
}
