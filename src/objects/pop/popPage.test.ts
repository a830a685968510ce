import { expect, it } from 'vitest';
import { readPopPercent, readPopStatus } from './popProgress.ts';
import { askedPopSection } from './popSections.ts';

it.each([
  [{ required: 3, completed: 2, spliceStatus: 'IN_PROGRESS' }, 'IN_PROGRESS', 67],
  [{ required: 0, spliceStatus: 'NOT_APPROVED' }, 'NOT_STARTED', 0],
  [{ required: 0, spliceStatus: 'COMPLETED', spliceComplete: true }, 'COMPLETED', 100],
] as const)('shows the splicing progress %o as %s with %i %%', (differing, status, percent) => {
  const progress = { completed: 0, spliceComplete: false, ...differing };
  expect(readPopStatus(progress)).toBe(status);
  expect(readPopPercent(progress)).toBe(percent);
});

it.each([
  ['photos', 'plan', 'photos'],
  [undefined, 'plan', 'splice-plan'],
  [undefined, 'history', 'history'],
  [undefined, 'splice-plan', undefined],
  [undefined, null, undefined],
])('the path section %s with the tab %s opens %s', (section, tab, asked) => {
  expect(askedPopSection(section, tab)).toBe(asked);
});
