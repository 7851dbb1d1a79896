import { expect, test } from 'vitest';
import { gatewayPhone } from './phone-rule.ts';

test.each([
  ['(0712) 345-678', '255712345678'],
  ['712345678', '255712345678'],
  ['255712345678', '255712345678'],
  ['+255 712 345 678', '+255712345678'],
  ['00254722104583', '+254722104583'],
  ['254722104583', '+254722104583'],
])('%s is sent as %s', (typed, sent) => expect(gatewayPhone(typed)).toBe(sent));
