/** Apart from the other codes, since every page loads these. */
export const MONEY_ACCOUNT = { cash: '1000', bank: '1100', mobileMoney: '1120' } as const;
