import { useTexts } from '../../../translations/useTexts.ts';
import type { DestinationCard, SpliceRow } from './MuffeSpliceModel.ts';
import { ShortName } from './SpliceParts.tsx';

interface HeadingProps {
  readonly card: DestinationCard;
  readonly level: 'h2' | 'h3';
}

/** Names the destination of a group of splices, and counts how many of them are done. */
export function DestinationHeading({ card, level: Heading }: HeadingProps) {
  const { t } = useTexts();
  return (
    <div className="heading destination">
      <Heading>
        <ShortName text={card.title} />{' '}
        {card.primaryCable.peerType === 'MUFFE' && (
          <span className="badge">{t('muffeSplice.transitBadge')}</span>
        )}{' '}
        {card.address && <small>{card.address}</small>}
      </Heading>
      <CountDone rows={card.assignments} />
    </div>
  );
}

export function CountDone({ rows }: { readonly rows: readonly SpliceRow[] }) {
  const done = rows.filter(({ state }) => state === 'COMPLETED').length;
  return (
    <b className="count">
      {done}/{rows.length}
    </b>
  );
}
