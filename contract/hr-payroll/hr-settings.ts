export interface Bilingual {
  en: string;
  sw: string;
}

export type HrChannel = 'sms' | 'email';
export type HrWordingField = 'smsBody' | 'emailSubject' | 'emailTextBody';

/** One message that HR can send. Nothing goes out until it is switched on. */
export interface HrNotificationSetting {
  key: string;
  name: Bilingual;
  category: string;
  audience: Bilingual;
  trigger: Bilingual;
  channels: HrChannel[];
  kind: 'automatic' | 'manual';
  enabled: boolean;
  customized: boolean;
  monthEnd: boolean;
  heldByHeadcount: boolean;
  fields: { channel: HrChannel; field: HrWordingField; value: string; variables: string[] }[];
}

export interface HrNotificationSettings {
  notifications: HrNotificationSetting[];
  categories: { key: string; label: Bilingual }[];
  monthEndMinEmployees?: number;
  activeEmployeeCount?: number;
}

export interface PayrollSettings {
  monthEndAutoRun: boolean;
}
