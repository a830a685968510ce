import { type MentionedCable, nameMentionedCable } from '../../core/display/nameMentionedCable.ts';
import { useProjectCables } from './useProjectCables.ts';

/** Returns a function that names the cables mentioned in a project's records. */
export function useCableNames(projectId: string, mentioned: readonly MentionedCable[]) {
  const cables = useProjectCables(projectId, mentioned.length > 0);
  return (cable: MentionedCable): string => nameMentionedCable(cable, cables);
}
