import { useQuery } from '@tanstack/react-query';
import { repeatAfterFailure } from '../../core/api/readQuery.ts';
import type { ListedCable } from '../../core/contracts/cables.ts';
import { readCableName } from '../../core/display/cableTwins.ts';
import { nameCableText } from '../../core/display/markCable.ts';
import { nameCable } from '../../core/display/nameCable.ts';
import { cableListQuery } from './cableQueries.ts';

/** A cable of which a record tells only what is written on it. */
export type MentionedCable = Pick<ListedCable, 'cableDesignation' | 'lineIdentifier'>;

const none: readonly ListedCable[] = [];

/**
 * Names the cables that records of a project mention. Where their own names don't tell them apart, the project's list does
 * as soon as it is there.
 */
export function useCableNames(projectId: string, mentioned: readonly MentionedCable[]) {
  const names = [...new Map(mentioned.map((cable) => [cable.lineIdentifier, readCableName(cable)])).values()];
  const isClear = !names.includes('') && new Set(names).size === names.length;
  const { data: cables = none } = useQuery({
    ...cableListQuery(projectId),
    enabled: !isClear,
    refetchInterval: repeatAfterFailure,
  });
  return ({ cableDesignation, lineIdentifier }: MentionedCable): string => {
    const cable = cables.find((listed) => listed.lineIdentifier === lineIdentifier);
    return cable ? nameCable(cable, cables) : nameCableText(cableDesignation || lineIdentifier);
  };
}
