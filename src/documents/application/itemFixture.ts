import type { ApplicationItem } from '../../core/contracts/importApplication.ts';

/** For tests: an item as an analysis proposes it. */
export function itemFixture(item: Partial<ApplicationItem> = {}): ApplicationItem {
  return {
    id: 'Schacht:S40',
    objectType: 'Schacht',
    fields: { number: 'S40', address: 'Uferweg 40' },
    original: { number: 'S40' },
    action: 'CREATE',
    canUpdateDraft: false,
    confirmed: false,
    selected: false,
    recognitionCategory: 'EXACT',
    reasons: [],
    candidates: [],
    dependencies: [],
    sources: [{ pageNumber: 1, rectangle: { x: 0.1, y: 0.1, width: 0.2, height: 0.05 } }],
    ...item,
  };
}
