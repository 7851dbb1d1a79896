export interface SmsBalance {
  balance?: number;
  /** The company's messages are not charged. */
  isWaived?: boolean;
}
