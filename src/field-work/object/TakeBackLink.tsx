import { Link } from 'react-router';
import { useTexts } from '../../translations/useTexts.ts';
import './takeBack.css';

interface Props {
  /** If undefined, an invisible placeholder takes the link's space, so that nothing moves when the link appears. */
  readonly to: string | undefined;
}

/** Links to the screen where the user can undo marking the wrong splice. */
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
