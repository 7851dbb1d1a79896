/*
 * Turns the tenant's settings into the details a seal is designed from, filling gaps from the
 * legal name and from the text of the address.
 */
import type { TenantSettings } from '#contract/tenants/settings.ts';
import type { SealProfile } from '#documents/seal/seal-presets.ts';

/** The company's real details, from which the studio's presets are filled. */
export function sealProfile(settings: TenantSettings): SealProfile {
  // A missing address becomes an empty string, so both patterns simply find nothing. "Plot 5, P.O.
  // Box 1234, Dar es Salaam" gives the box "1234" and, if no city is set, the letters after the
  // last comma: "Dar es Salaam".
  const { companyName, legalName, tin, address = '', city, email, phone, website, logoUrl } = settings;
  return {
    companyName: companyName || legalName,
    legalName,
    tin,
    address,
    email,
    phone,
    website,
    logoUrl,
    poBox: /P\.?\s*O\.?\s*Box\s*([\d-]+)/i.exec(address)?.[1],
    city: city || /,\s*([a-z][a-z\s]+)$/i.exec(address)?.[1]?.trim(),
  };
}
