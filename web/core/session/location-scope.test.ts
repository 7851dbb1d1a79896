import { expect, test } from 'vitest';
import type { Warehouse } from '#contract/company/location.ts';
import { homeBranch, homeShop, reachableWarehouses } from './location-scope.ts';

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

test.each([
  [{}, 'dar', 'kariakoo'],
  [{ primaryBranchId: 'arusha' }, 'arusha', 'sokoine'],
  [{ accessAllBranches: false, branchIds: ['arusha'] }, 'arusha', 'sokoine'],
  [{ primaryWarehouseId: 'depot' }, 'dar', 'depot'],
])('with nothing chosen, the entries of a member with %j go to %s and %s', (member, branchId, shopId) => {
  const branches = ['arusha', 'dar'].map((id) => ({
    branchId: id,
    name: id,
    isHq: id === 'dar',
    status: 'active' as const,
  }));
  const places = [shop('depot', 'dar'), { ...shop('kariakoo', 'dar'), isDefault: true }, shop('sokoine', 'arusha')];
  expect(homeBranch(branches, member)?.branchId).toBe(branchId);
  expect(homeShop(places, branchId, member)?.warehouseId).toBe(shopId);
});
