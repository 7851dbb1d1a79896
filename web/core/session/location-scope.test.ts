import { expect, test } from 'vitest';
import type { Warehouse } from '#contract/company/location.ts';
import { reachableWarehouses } from './location-scope.ts';

function shop(warehouseId: string, branchId: string, status: Warehouse['status'] = 'active'): Warehouse {
  return { warehouseId, branchId, status, name: warehouseId, code: '', kind: 'shop', isDefault: false };
}

const shops = [shop('kariakoo', 'dar'), shop('sokoine', 'arusha'), shop('van', ''), shop('closed', 'dar', 'inactive')];

test.each([
  [{}, '', 'kariakoo sokoine van'],
  [{}, 'arusha', 'sokoine van'],
  [{ accessAllBranches: false, branchIds: ['dar'] }, '', 'kariakoo van'],
  [{ accessAllWarehouses: false, warehouseIds: ['sokoine', 'closed'] }, '', 'sokoine'],
])('a member with %j in branch "%s" is offered %s', (member, branchId, expected) => {
  expect(
    reachableWarehouses(shops, member, branchId)
      .map(({ name }) => name)
      .join(' '),
  ).toBe(expected);
});
