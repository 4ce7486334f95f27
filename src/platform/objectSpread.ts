/**
 * What older libraries were compiled to call for `{ ...object }`, several times for each view that is drawn. The
 * compiler's own helper copies each property together with all that describes it, which takes over ten times longer.
 */
export default Object.assign;
