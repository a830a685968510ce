import { Link } from 'react-router';
import { useTexts } from '../../translations/useTexts.ts';
import './takeBack.css';

interface Props {
  /** None keeps the room of the link, so that it moves nothing when it comes. */
  readonly to: string | undefined;
}

/** Leads whoever has marked the wrong splice to where he can unmark it. */
export function TakeBackLink({ to }: Props) {
  const { t } = useTexts();
  const text = t('muffeSplice.takeBack');
  if (to === undefined) {
    return (
      <span className="take-back" aria-hidden>
        {text}
      </span>
    );
  }
  return (
    <Link className="take-back" to={to}>
      {text}
    </Link>
  );
}
