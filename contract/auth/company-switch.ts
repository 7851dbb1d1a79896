/** A company in which the signed-in person is a member. */
export interface MemberCompany {
  tenantId: string;
  displayName: string;
  current: boolean;
  /** Its line of business, where that tells it from the others. */
  productHint?: string | undefined;
}
