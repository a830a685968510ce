import type { TopologyBranch } from '../../core/contracts/recognition.ts';
import type { TopologyFilter } from './useTopologyList.ts';

/**
 * Returns the filters that show everything related to a node of the tree. Empty for kinds without a filter, so that
 * the list's filters stay as they are.
 */
export function filterByNode({ kind, fields }: TopologyBranch): Partial<TopologyFilter> {
  const { number, designation, schachtNumber, cableDesignation } = fields;
  const text = (value: unknown) => String(value ?? '');
  const none = { schacht: '', muffe: '', kvz: '', cable: '' };
  switch (kind) {
    case 'Schacht':
      return { ...none, schacht: text(number) };
    case 'Muffe':
      return { ...none, schacht: text(schachtNumber), muffe: text(designation) };
    case 'Kvz':
      return { ...none, kvz: text(number) };
    case 'CableSegment':
      return { ...none, cable: text(cableDesignation) };
    default:
      return {};
  }
}
