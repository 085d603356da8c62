@rem Windows has no exec, with which some scripts of package.json begin.
@%*
