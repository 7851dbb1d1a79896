/** A person's membership of one company. */
export interface Member {
  userId: string;
  fullName: string;
  /** Lower case; the address that the member signs in with. */
  email: string;
  phone?: string;
  /** The primary role first. */
  roles: string[];
  permissions?: string[];
  /** The modules ticked for the member. When absent, the roles decide. */
  moduleAccess?: string[];
  primaryModule?: string;
  /** Only `false` restricts the member to `branchIds`. */
  accessAllBranches?: boolean;
  branchIds?: string[];
  primaryBranchId?: string;
  accessAllWarehouses?: boolean;
  warehouseIds?: string[];
  primaryWarehouseId?: string;
  /** At the point of sale. */
  posMayDiscount?: boolean;
  posRequiresApproval?: boolean;
}
