/** A sandbox for the Bank of Tanzania's daily mean rates, in shillings for one unit. They never move. */
export const SANDBOX_RATES: Readonly<Record<string, number>> = {
  USD: 2850,
  EUR: 3100,
  GBP: 3640,
  KES: 22,
  UGX: 0.77,
  ZAR: 156,
  CNY: 395,
  AED: 776,
  INR: 33,
};
