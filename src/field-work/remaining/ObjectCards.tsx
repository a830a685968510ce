import { ChevronRight } from 'lucide-react';
import { cleanLabel } from '../../core/display/cleanLabel.ts';
import { useTexts } from '../../translations/useTexts.ts';
import { ObjectName, ObjectProgress, ObjectStatus } from './ObjectFacts.tsx';
import { ObjectLink } from './ObjectLink.tsx';
import type { ObjectListProps } from './ObjectListProps.ts';
import { ObjectWarnings } from './ObjectWarnings.tsx';

/** One card for each object, for narrow screens. Both its text and its arrow open the object. */
export function ObjectCards({ rows, projectId, attention, linkTo, onOpen }: ObjectListProps) {
  const { t } = useTexts();
  return (
    <div className="v-mobile-only object-cards">
      {rows.map((work) => {
        const { object } = work;
        const row = object.kind === 'Muffe' ? 'muffe-list-row' : 'kvz-list-row';
        return (
          <article key={object.id} className={`panel object-card smart-object work-object ${row}`}>
            <div className="heading">
              <ObjectLink object={object} linkTo={linkTo} onOpen={onOpen}>
                <span className="heading">
                  <b>
                    <ObjectName {...work} />
                  </b>
                  <ObjectStatus work={work} />
                </span>
                <span className="soft">{cleanLabel(object.address, '—')}</span>
                <ObjectProgress progress={object.progress} />
              </ObjectLink>
            </div>
            <button
              type="button"
              className="icon"
              aria-label={t('work.openTask')}
              onClick={() => onOpen(object)}
            >
              <ChevronRight size={22} aria-hidden />
            </button>
            <div className="notes">
              <ObjectWarnings work={work} projectId={projectId} attention={attention} />
            </div>
          </article>
        );
      })}
    </div>
  );
}
