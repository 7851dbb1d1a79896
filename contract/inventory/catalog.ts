export interface CatalogSettings {
  codeMode: 'sku' | 'part_number';
  allowDuplicateNames: boolean;
  wholesalePricing: boolean;
}

export const DEFAULT_CATALOG_SETTINGS: CatalogSettings = {
  codeMode: 'sku',
  allowDuplicateNames: false,
  wholesalePricing: false,
};

export interface WholesalePrice {
  itemId: string;
  wholesalePrice: number | null;
}

/** Some goods are sold wholesale only. */
export const hasPrice = ({ sellingPrice }: { sellingPrice: number }, wholesalePrice?: number | null): boolean =>
  sellingPrice > 0 || (wholesalePrice ?? 0) > 0;

export interface WholesaleCustomer {
  customerId: string;
  displayName: string;
  email: string;
  phone: string;
}

export interface WholesaleBook {
  prices: WholesalePrice[];
  customers: WholesaleCustomer[];
}
