export type AccountCategory = 'asset' | 'liability' | 'equity' | 'revenue' | 'expense';

export interface Account {
  accountId: string;
  accountCode: string;
  name: string;
  category: AccountCategory;
  accountType: string;
  normalBalance: 'debit' | 'credit';
  status: 'active' | 'inactive' | 'archived';
  description?: string;
  /** The modules post to it by its code, so it can be renamed but not removed. */
  isSystem: boolean;
}
