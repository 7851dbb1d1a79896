import { companyInQuery } from './company-data.ts';

/** For the routes that expect the company in the query as well as in the token. */
export const tenantApi = companyInQuery.untyped;
