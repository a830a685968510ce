import type { TopologyItem } from '../../core/contracts/recognition.ts';
import { FactList } from '../../core/ui/FactList.tsx';
import { useTexts } from '../../translations/useTexts.ts';
import type { PageRegion } from '../viewer/PageRegion.ts';
import { ShowSourceButton } from '../workspace/ShowSourceButton.tsx';
import { nameSourceField } from '../workspace/sourceFields.ts';
import { DecisionFormPanel } from './DecisionFormPanel.tsx';
import { shownFields } from './decisionForm.ts';
import { formatTopologyValue, topologyReasonLabel } from './topologyLabels.ts';

interface Props {
  readonly projectId: string;
  readonly jobId: string;
  readonly item: TopologyItem;
  readonly isReviewing: boolean;
  readonly onReview: () => void;
  readonly onCancel: () => void;
  readonly onDecided: () => void;
  readonly onSource: (region: PageRegion) => void;
}

const UNTOLD = ['note', 'physicalEndKey', 'distributionEndKey'];

/** Shows an object or connection with its sources in the document and the decision about it. */
export function TopologyDetail(props: Props) {
  const { projectId, jobId, item, isReviewing, onReview, onCancel, onDecided, onSource } = props;
  const { t, locale } = useTexts();
  const told = Object.entries(shownFields(item)).filter(([name]) => !UNTOLD.includes(name));
  return (
    <>
      {item.manualNotice && <p className="work-warning">{t('topology.manualNotice')}</p>}
      <FactList
        facts={told.map(([name, value]) => [
          nameSourceField(name, name, 'topology.fields'),
          formatTopologyValue(name, value, locale),
        ])}
      />
      {item.decision && <p className="written">{item.decision.comment}</p>}
      <section aria-label={t('topology.evidence')}>
        {item.sources.map(({ rawText, reason, pageNumber, rectangle }, index) => (
          <div key={`${pageNumber}/${rectangle.x}/${rectangle.y}/${rawText}`} className="record-row">
            <div className="grow">
              <p className="written">{rawText}</p>
              {reason && <small className="soft">{topologyReasonLabel(reason)}</small>}
            </div>
            <ShowSourceButton
              pageNumber={pageNumber}
              onClick={() => onSource({ id: `${item.id}/${index}`, pageNumber, ...rectangle })}
            />
          </div>
        ))}
      </section>
      {item.type && (
        <div hidden={isReviewing}>
          <button type="button" className="primary into-view" onClick={onReview}>
            {t('topology.review')}
          </button>
        </div>
      )}
      {isReviewing && (
        <DecisionFormPanel
          projectId={projectId}
          jobId={jobId}
          item={item}
          onCancel={onCancel}
          onSaved={onDecided}
        />
      )}
    </>
  );
}
