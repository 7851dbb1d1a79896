/*
 * Declares the stored collections for clients, groups, products, applications, guarantors and
 * collateral, which other modules import to read and write those records.
 */
import type { Collateral, Guarantor, LoanApplication } from '#contract/microfinance/applications/application.ts';
import type { LoanProduct } from '#contract/microfinance/applications/product.ts';
import type { Client, Group } from '#contract/microfinance/clients/client.ts';
import { defineCollection } from '#server/platform/store/collection.ts';

const module = 'microfinance';

/**
 * Sign-up counts clients by phone and national ID before it accepts a new one, which is why both
 * are indexed.
 */
export const clients = defineCollection<Client, 'clientId'>({
  name: 'mf-clients',
  module,
  noun: 'client',
  idField: 'clientId',
  byBranch: true,
  indexes: ['groupId', 'nationalId', 'phoneNumber'],
});

export const groups = defineCollection<Group, 'groupId'>({
  name: 'mf-groups',
  module,
  noun: 'group',
  idField: 'groupId',
  byBranch: true,
});

/**
 * Products are not kept by branch: the lender's branches share one list.
 */
export const products = defineCollection<LoanProduct, 'productId'>({
  name: 'mf-products',
  module,
  noun: 'product',
  idField: 'productId',
});

export const applications = defineCollection<LoanApplication, 'applicationId'>({
  name: 'mf-applications',
  module,
  noun: 'application',
  idField: 'applicationId',
  byBranch: true,
  indexes: ['clientId'],
});

/**
 * A guarantor is reached through the application it supports, as collateral is, so the application
 * id is indexed and no branch is set.
 */
export const guarantors = defineCollection<Guarantor, 'guarantorId'>({
  name: 'mf-guarantors',
  module,
  noun: 'guarantor',
  idField: 'guarantorId',
  indexes: ['applicationId'],
});

export const collateral = defineCollection<Collateral, 'collateralId'>({
  name: 'mf-collateral',
  module,
  noun: 'collateral',
  idField: 'collateralId',
  indexes: ['applicationId'],
});
