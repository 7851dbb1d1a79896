/*
 * Describes fiscal device providers, the credentials they ask for and the profiles set up with
 * them. Valibot schemas define what may be sent, and the input types are inferred from them, so a
 * field added to `profileChanges` reaches new profiles, edits and `DeviceProfile` alike.
 * Credentials are the exception: they go in under `credentials`, and a profile carries
 * `maskedFields` instead.
 */
import * as v from 'valibot';
import { shortText, trimmedText } from '../field-shapes.ts';

/** TRA's own service, as against an outside vendor. */
export const DIRECT_PROVIDER = 'tra-direct';

export interface CredentialDefinition {
  key: string;
  label: string;
  inputType?: string;
  /** Never shown back. */
  secret?: boolean;
  required?: boolean;
  placeholder?: string;
  helpText?: string;
}

export interface FiscalProvider {
  provider: string;
  displayName: string;
  shortDescription: string;
  requiresExternalAccount: boolean;
  managesCountersExternally: boolean;
  supportsZReport: boolean;
  credentialFields: CredentialDefinition[];
}

const text = v.optional(shortText);

export const profileChanges = v.object({
  displayName: text,
  businessName: text,
  tin: text,
  vrn: text,
  mobileNumber: text,
  certKey: text,
  environment: v.optional(v.picklist(['sandbox', 'production'])),
  status: v.optional(v.picklist(['active', 'disabled'])),
  /** A blank secret keeps the stored one. */
  credentials: v.optional(v.record(v.string(), trimmedText)),
});

/**
 * Only `provider` is required. An edit can't change it, because `v.object` drops keys that its
 * schema doesn't name.
 */
export const newProfile = v.object({ ...profileChanges.entries, provider: v.string() });

export type ProfileChanges = v.InferOutput<typeof profileChanges>;
export type NewProfile = v.InferOutput<typeof newProfile>;

export interface DeviceProfile extends Omit<ProfileChanges, 'credentials'> {
  profileId: string;
  provider?: string;
  configuredForSubmission: boolean;
  /** Plain settings as they are, and secrets as dots. */
  maskedFields?: Record<string, string>;
  efdSerial?: string | undefined;
  createdByUserId?: string | undefined;
  updatedAt?: string;
}

export interface TinCheck {
  eligible: boolean;
  name?: string;
  vrn?: string;
  message?: string;
}
