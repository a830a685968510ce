/** Sends a decision. `onDone` runs once the service has it, which can turn out late; never after a refusal. */
export type SendReview<Review> = (review: Review, onDone?: () => void) => void;
