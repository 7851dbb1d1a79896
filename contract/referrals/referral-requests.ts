export interface PayoutMethodInput {
  /** `bank`, or the code of a mobile-money channel. */
  channel: string;
  accountNumber: string;
  accountName: string;
  bankName?: string;
  bankBranch?: string;
  isDefault: boolean;
}

export interface PayoutMethod extends PayoutMethodInput {
  payoutMethodId: string;
}

/** A business that was brought in, what it earned, or money that was paid out. */
export interface ReferralEntry {
  entryId: string;
  title: string;
  status: string;
  amount?: number;
  date: string;
}

export interface ReferrerProfile {
  fullName?: string;
  email?: string;
  referralCode?: string;
}

export interface ReferrerDashboard {
  referrer?: ReferrerProfile;
  payoutMethods?: PayoutMethod[];
  referrals?: ReferralEntry[];
  earnings?: ReferralEntry[];
  payouts?: ReferralEntry[];
  /** The server can add sample records. */
  sandbox?: boolean;
}

export interface ReferrerSignIn {
  token?: string;
  referrer?: ReferrerProfile;
}

declare module '#contract/requests.ts' {
  interface Requests {
    'POST /referrals/auth/login': { body: { email: string; password: string }; reply: ReferrerSignIn };
    'POST /referrals/auth/register': {
      body: { fullName: string; email: string; password: string; phone?: string };
      reply: ReferrerSignIn;
    };
    'GET /referrals/me/dashboard': { reply: ReferrerDashboard };
    'POST /referrals/me/payout-methods': { body: PayoutMethodInput };
    'POST /referrals/me/payout-methods/:payoutMethodId/default': { own: true };
    'POST /referrals/me/sandbox-records': { own: true };
  }
}
