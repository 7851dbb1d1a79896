/** What the company keeps about one member. Modules add keys of their own, which every writer carries over. */
export interface StaffProfile {
  userId: string;
  signatureUrl?: string;
  /** The older name of `signatureUrl`. */
  mfSignatureUrl?: string;
  [key: string]: unknown;
}

/** One flat object for each company. A module that keeps a key of its own here adds it to this list. */
export interface TenantSettings {
  companyName?: string;
  legalName?: string;
  tin?: string;
  brn?: string;
  vrn?: string;
  phone?: string;
  email?: string;
  website?: string;
  address?: string;
  city?: string;
  currency?: string;

  brandColor?: string;
  logoUrl?: string;
  invoiceStyle?: string;
  sealImageUrl?: string;
  sealUrl?: string;
  mfCompanySeal?: string;
  /** The seal's design, when it was made in the seal studio. */
  sealSpec?: object | null;
  signatureName?: string;
  /** The look of each document type, written whole. */
  templateSettings?: { perDoc?: object };
  /** Always written whole. */
  mfStaffProfiles?: StaffProfile[];
  onboardingWizardDismissedAt?: string;

  invoiceNumberPrefix?: string;
  /** Empty when the field was left blank. */
  invoiceNextNumber?: number | string;
  invoiceAutoIncrement?: boolean;
  invoicePaymentTerms?: string;
  invoiceDefaultPaymentTerms?: string;
  invoiceDefaultNotes?: string;
  invoiceAttachPdfToEmail?: boolean;
  invoiceFooter?: string;
  quoteNumberPrefix?: string;
  quoteValidityDays?: number;
  quoteTermsAndConditions?: string;
  quotationTermsAndConditions?: string;
  /** Rich text. */
  paymentDetails?: string;
  invoicePaymentDetails?: string;
  /** Earlier texts of the same, of which documents hold copies. Always written whole. */
  formerPaymentDetails?: string[];

  [key: string]: unknown;
}
