import { Link } from 'react-router';
import { formatReading } from '../../core/display/decimals.ts';
import { nameObject } from '../../core/display/nameObject.ts';
import { nameSplicedTube } from '../../core/display/nameSplicedTube.ts';
import type { StoredPackage } from '../../offline/offlineTypes.ts';
import { useTexts } from '../../translations/useTexts.ts';

interface Props {
  readonly stored: StoredPackage;
}

/** A package's cables, each leading to its own view on the field-work screen. */
export function CableLinks({ stored }: Props) {
  const { t, locale } = useTexts();
  return (
    <section className="panel">
      <h2>{t('ui339.categories.cables')}</h2>
      <ul className="rows">
        {stored.cables.map(({ id, label, calculatedLength }) => (
          <li key={id}>
            <Link className="grow row-link" to={`/offline?project=${stored.project.id}&cable=${id}`}>
              {nameObject({ label })} · {formatReading(calculatedLength, locale) || t('notSpecified')}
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
        {[...assignments.values()].map((assignment) => {
          const { id, sourceCable, targetCable, targetTube, evs } = assignment;
          return (
            <li key={id}>
              <Link className="grow row-link" to={`/offline?project=${stored.project.id}&assignment=${id}`}>
                {nameObject({ label: sourceCable })} · {nameSplicedTube(assignment, 'source', stored.cables)}{' '}
                → {targetCable ? nameObject({ label: targetCable }) : 'EVS'} {targetTube ?? evs}
              </Link>
            </li>
          );
        })}
      </ul>
    </section>
  );
}
