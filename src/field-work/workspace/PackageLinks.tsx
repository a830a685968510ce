import { Link } from 'react-router';
import { formatMetres } from '../../core/display/formatMetres.ts';
import { nameCable } from '../../core/display/nameCable.ts';
import { nameSplicedCable } from '../../core/display/nameSplicedCable.ts';
import { nameSplicedTube } from '../../core/display/nameSplicedTube.ts';
import { nameSpliceTarget } from '../../core/display/nameSpliceTarget.ts';
import { sortCables } from '../../core/display/sortCables.ts';
import type { StoredPackage } from '../../offline/offlineTypes.ts';
import { useTexts } from '../../translations/useTexts.ts';

interface Props {
  readonly stored: StoredPackage;
}

/** A package's cables, each with a link to its view on the device screen. */
export function CableLinks({ stored }: Props) {
  const { t } = useTexts();
  return (
    <section className="panel">
      <h2>{t('ui339.categories.cables')}</h2>
      <ul className="rows">
        {sortCables(stored.cables).map((cable) => (
          <li key={cable.id}>
            <Link className="grow row-link" to={`/offline?project=${stored.project.id}&cable=${cable.id}`}>
              {nameCable(cable, stored.cables)} · {formatMetres(cable.calculatedLength) || t('notSpecified')}
            </Link>
          </li>
        ))}
      </ul>
    </section>
  );
}

export function SpliceLinks({ stored }: Props) {
  const { t } = useTexts();
  const assignments = new Map(
    stored.objects.flatMap((object) => (object.assignments ?? []).map((each) => [each.id, each] as const)),
  );
  return (
    <section className="panel">
      <h2>{t('ui339.categories.splice')}</h2>
      <ul className="rows">
        {[...assignments.values()].map((assignment) => (
          <li key={assignment.id}>
            <Link
              className="grow row-link"
              to={`/offline?project=${stored.project.id}&assignment=${assignment.id}`}
            >
              {nameSplicedCable(assignment, 'source', stored.cables)} ·{' '}
              {nameSplicedTube(assignment, 'source', stored.cables)} →{' '}
              {nameSpliceTarget(assignment, stored.cables)}
            </Link>
          </li>
        ))}
      </ul>
    </section>
  );
}
