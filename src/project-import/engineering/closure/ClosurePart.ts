import type { EngineeringCable, EngineeringMuffe } from '../../../core/contracts/engineeringWorkspace.ts';
import type { EditorProps } from '../EditorProps.ts';

/** The props of each part of the closure editor. */
export interface ClosurePart {
  readonly muffe: EngineeringMuffe;
  /** The cables that begin or end at the closure. */
  readonly connected: readonly EngineeringCable[];
  readonly editor: EditorProps;
}

export function groupOf({ muffe, editor }: Pick<ClosurePart, 'muffe' | 'editor'>): string {
  return editor.groupId ?? `group:muffe-splice:${muffe.id}`;
}
