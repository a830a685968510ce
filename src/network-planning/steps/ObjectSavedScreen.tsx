import { Plus } from 'lucide-react';
import { Link, useParams } from 'react-router';
import type { TextKey } from '../../translations/translate.ts';
import { useTexts } from '../../translations/useTexts.ts';
import { ContinueLink } from '../ContinueLink.tsx';
import { PlanningHead } from '../PlanningHead.tsx';

interface Props {
  /** What was created, where the address doesn't say. */
  readonly kind?: string;
}

/** What one creates after an object of each kind. */
const nextByKind: ReadonlyMap<string, readonly [path: string, name: TextKey]> = new Map([
  ['kvz', ['muffen/new', 'simplePlanning.add.muffen']],
  ['schachts', ['muffen/new', 'simplePlanning.add.muffen']],
  ['muffen', ['popEvs/new', 'simplePlanning.add.popEvs']],
]);

/** After an object was created: the next one, or one more. */
export function ObjectSavedScreen(props: Props) {
  const { t } = useTexts();
  const { id: projectId = '', kind = props.kind ?? 'kvz' } = useParams();
  const planning = `/projects/${projectId}/network-planning`;
  const [path, name] = nextByKind.get(kind) ?? ['cables', 'planningFlow.steps.cables'];
  return (
    <>
      <PlanningHead
        projectId={projectId}
        step={1}
        back="/network-planning/objects"
        title="planningFlow.objectSaved"
      />
      <div className="actions planning-actions">
        <ContinueLink to={`${planning}/${path}`} next={name} isPrimary />
        <Link to={`${planning}/${kind}/new`} className="button">
          <Plus size={20} aria-hidden />
          {t('planningFlow.addAnother')}
        </Link>
      </div>
    </>
  );
}
