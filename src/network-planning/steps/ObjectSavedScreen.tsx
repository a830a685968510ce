import { Plus } from 'lucide-react';
import { Link, useParams } from 'react-router';
import type { TextKey } from '../../translations/translate.ts';
import { useTexts } from '../../translations/useTexts.ts';
import { ContinueLink } from '../ContinueLink.tsx';
import { PlanningHead } from '../PlanningHead.tsx';

interface Props {
  /** Kind of the created object, if the path doesn't contain it. */
  readonly kind?: string;
}

/** What to create next, by the kind of the created object. */
const nextByKind: ReadonlyMap<string, readonly [path: string, name: TextKey]> = new Map([
  ['kvz', ['muffen/new', 'simplePlanning.add.muffen']],
  ['schachts', ['muffen/new', 'simplePlanning.add.muffen']],
  ['muffen', ['popEvs/new', 'simplePlanning.add.popEvs']],
]);

/** Shown after an object has been created. Links to the next step, and to the form for another such object. */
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
