export interface ForwardOptions {
  /** Forward media without their captions. */
  readonly removeCaption: boolean;
  /** Forward as a copy, which doesn't name where the message came from. */
  readonly sendCopy: boolean;
}
