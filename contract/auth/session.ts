/** The signed-in member, as the server describes them. */
export interface Actor {
  tenantId: string;
  userId: string;
  email?: string;
  phone?: string;
  fullName?: string;
  name?: string;
  displayName?: string;
  userName?: string;
  roles?: string[];
  role?: string;
  primaryRole?: string;
  roleKey?: string;
  userRole?: string;
  permissions?: string[];
  /** The modules ticked in team settings. When absent, the member's roles decide. */
  moduleAccess?: string[] | null;
  primaryModule?: string | null;
  accessAllBranches?: boolean;
  branchIds?: string[];
  primaryBranchId?: string | null;
  branchId?: string | null;
  accessAllWarehouses?: boolean;
  warehouseIds?: string[];
  primaryWarehouseId?: string | null;
  companyName?: string;
  tenantName?: string;
}

/** The company that a session belongs to. */
export interface Tenant {
  tenantId: string;
  tenantKey?: string;
  displayName?: string;
  name?: string;
  companyName?: string;
  legalName?: string;
  email?: string;
  contactEmail?: string;
  phone?: string;
  address?: string;
  tin?: string;
  vrn?: string;
  website?: string;
  logoUrl?: string;
  brandColor?: string;
  adminEmail?: string;
  adminPhone?: string;
  /** `solvane` marks a company that has only the events product. */
  productLine?: string;
  product_line?: string;
  /** The line of business, which picks the company's home page. */
  plan?: string;
}

export interface SessionCheck {
  actor?: Actor;
  tenant?: Tenant;
}

/** The answer of every request that opens or renews a session. */
export interface SessionReply extends SessionCheck {
  token: string;
  session?: { expiresAt?: string };
}
