import type { ReactNode } from 'react';
import type { PopNode } from '../../core/contracts/projectImports.ts';
import { RunButton } from '../../core/ui/RunButton.tsx';
import { useTexts } from '../../translations/useTexts.ts';
import { PHYSICAL_TYPES } from './PopForm.tsx';
import type { SendReview } from './SendReview.ts';
import { useEdits } from './useEdits.ts';

interface Props {
  readonly id: string;
  /** The reference as the source writes it. */
  readonly name: ReactNode;
  readonly nodes: readonly Pick<PopNode, 'id' | 'designation' | 'physicalType'>[];
  readonly linkedNodeId?: string | undefined;
  readonly isDisabled: boolean;
  readonly onLink: SendReview<string>;
}

/** Lets the user choose the POP that is meant by a reference in the source, if the service found no match. */
export function PopReferenceLink({ id, name, nodes, linkedNodeId = '', isDisabled, onLink }: Props) {
  const { t } = useTexts();
  const { fields, edit, forgetSent } = useEdits(`reference:${id}`, { nodeId: linkedNodeId });
  // A linked node that has been rejected since isn't among the nodes any more.
  const nodeId = nodes.some((node) => node.id === fields.nodeId) ? fields.nodeId : '';
  return (
    <li className="import-reference">
      <b>{name}</b>
      <label>
        {t('projectImport.partial.linkToNode')}
        <select value={nodeId} onChange={({ target }) => edit({ nodeId: target.value })}>
          <option value="">{t('projectImport.partial.chooseNode')}</option>
          {nodes.map((node) => (
            <option key={node.id} value={node.id}>
              {node.designation} ({PHYSICAL_TYPES[node.physicalType]})
            </option>
          ))}
        </select>
      </label>
      <RunButton disabled={isDisabled || !nodeId} onClick={() => onLink(nodeId, forgetSent)}>
        {t('projectImport.partial.confirmLink')}
      </RunButton>
    </li>
  );
}
