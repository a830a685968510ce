import { useQuery } from '@tanstack/react-query';
import { Plus } from 'lucide-react';
import { useState } from 'react';
import { CollapsibleSection } from '../../core/ui/CollapsibleSection.tsx';
import { QueryState } from '../../core/ui/QueryState.tsx';
import { useFocusOnChange } from '../../core/ui/useFocusOnChange.ts';
import { planningCablesQuery } from '../../splice-plans/planningCablesQuery.ts';
import { useTexts } from '../../translations/useTexts.ts';
import { CableName } from '../CableName.tsx';
import { ContinueLink } from '../ContinueLink.tsx';
import { InlineCableForm } from '../creation/InlineCableForm.tsx';
import { InfiniteScrollRows } from './InfiniteScrollRows.tsx';

/** Step 2 of planning: lays cables between the points of the network. */
export function CableStep({ projectId }: { readonly projectId: string }) {
  const { t } = useTexts();
  const cables = useQuery(planningCablesQuery(projectId));
  const [isLaying, setIsLaying] = useState(false);
  const [hasLaid, setHasLaid] = useState(false);
  const addButton = useFocusOnChange<HTMLButtonElement>(String(isLaying));
  if (isLaying) {
    return (
      <InlineCableForm
        projectId={projectId}
        context="network-step"
        onDone={() => {
          setIsLaying(false);
          setHasLaid(true);
        }}
        onCancel={() => setIsLaying(false)}
      />
    );
  }

  return (
    <>
      {hasLaid && (
        <p role="status" className="done-note">
          {t('planningFlow.cableSaved')}
        </p>
      )}
      <div className="actions planning-actions">
        <button ref={addButton} type="button" className="primary" onClick={() => setIsLaying(true)}>
          <Plus size={20} aria-hidden />
          {t(hasLaid ? 'planningFlow.addAnother' : 'simplePlanning.addCable')}
        </button>
        <ContinueLink to={`/projects/${projectId}/splice-planning/kvz`} next="planningFlow.steps.splice" />
      </div>
      {cables.data && (
        <CollapsibleSection title={`${t('planningFlow.existingCable')} · ${cables.data.length}`}>
          <InfiniteScrollRows rows={cables.data}>
            {(cable) => (
              <li key={cable.id}>
                <CableName cable={cable} cables={cables.data} />
              </li>
            )}
          </InfiniteScrollRows>
        </CollapsibleSection>
      )}
      <QueryState query={cables} />
    </>
  );
}
