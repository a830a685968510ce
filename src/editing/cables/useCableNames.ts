import { type MentionedCable, nameMentionedCable } from '../../core/display/nameMentionedCable.ts';
import { useProjectCables } from './useProjectCables.ts';

/** Names the cables that records of a project mention. */
export function useCableNames(projectId: string, mentioned: readonly MentionedCable[]) {
  const cables = useProjectCables(projectId, mentioned.length > 0);
  return (cable: MentionedCable): string => nameMentionedCable(cable, cables);
}
