/**
 * Describes one company: its two tenant identifiers and display name are required, and every other
 * detail may be absent.
 */
export interface Company {
  tenantId: string;
  tenantKey: string;
  displayName: string;
  email?: string;
  phone?: string;
  address?: string;
  tin?: string;
  vrn?: string;
  website?: string;
  logoUrl?: string;
  brandColor?: string;
  productLine?: string;
  plan?: string;
}
